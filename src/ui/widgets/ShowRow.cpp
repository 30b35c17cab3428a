/*
 * Switches a row and changes the sheet's height by the row's; a row already in the wanted state is
 * left alone, or repeated calls would add up.
 */
#include "ui/widgets/ShowRow.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace game {

void ShowRow(engine::Transform& sheet, engine::SceneObject& row, bool isThere) {
    if (row.activeSelf() == isThere) return;
    row.SetActive(isThere);
    const float height = row.transform().size().y;
    sheet.height(sheet.size().y + (isThere ? height : -height));
}

}  // namespace game
