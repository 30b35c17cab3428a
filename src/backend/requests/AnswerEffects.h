#pragma once

namespace game {

class Contexts;
class RequestBase;

/// What some answers change by themselves, whoever asked.
void ApplyAnswer(RequestBase& request, Contexts& contexts);

}  // namespace game
