#pragma once

namespace engine {

/// Goes on while the machine sleeps, and nobody can set it.
double MachineSeconds();

/// Processor time that this thread has used, in seconds: what else the machine does hardly changes it.
double ThreadSeconds();

}  // namespace engine
