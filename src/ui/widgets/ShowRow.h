#pragma once

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace game {

/// A sheet is as high as the rows that are there need. In its file it has room for all of them.
void ShowRow(engine::Transform& sheet, engine::SceneObject& row, bool isThere);

}  // namespace game
