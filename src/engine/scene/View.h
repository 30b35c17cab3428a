#pragma once

#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/scene/ViewError.h"

namespace engine {

/// Builds assets/views/NAME.xml. Its hooks have run when this returns, unless it is to stay inactive: then everybody
/// can still be prepared before SetActive brings it to life. Throws ViewError with every mistake in the file.
///
/// An element is an object when it is <Object> or <Use>, when it is placed or when it holds others; else it is a
/// component of the object around it. Objects are placed by
///
///     name="Title"  active="false"  layer="UI Popup"  animator="popup"  angle="90"  scale="0.5"
///     anchor="top-left"     the parent's side, corner or "center" that it hangs on; "0.5 1" as shares of the parent
///     pivot="center"        its own point that hangs there: the same one unless given
///     at="0 -190"           how far from there, y upwards
///     size="720 112"        in a stretched direction the size beyond the parent's
///     stretch="width"       or "height", "both", or the margins "24", "24 12", "left top right bottom"
///
/// Without anchor, at, size and stretch an object fills its parent.
///
/// <Use widget="toggle" element="Music" anchor="right"/> puts in assets/views/widgets/toggle.xml:
///
///     <Widget size="112 60">
///       <Parameter name="element"/>                   must be given
///       <Parameter name="icon" default=""/>
///       <Image sprite="kit/toggle"/>
///       <Image if="$icon" sprite="icons/$icon" .../>  left out while the icon is empty or "false"
///       <Slot/>                                       where the objects inside <Use> go; its components go on the
///                                                     widget
///       <Include widget="input" element="$element"/>  all that stands in another widget, without an object for it
///     </Widget>
SceneObject& LoadView(const std::string& name, SceneObject* parent = nullptr, bool isActive = true);

}  // namespace engine
