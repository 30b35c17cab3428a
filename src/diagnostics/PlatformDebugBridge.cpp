/*
 * Gives testers the scene tree as XML and the contexts as JSON, on a key press or when the page
 * around the game sends a message. Both ways end in DoHierarchyShow and DoContextDump, which save
 * the text to a file and return it; for the page the result is also passed on. The keys for the
 * log only write an exception line to the console, where the log systems pick it up.
 */
#include "diagnostics/PlatformDebugBridge.h"

#include "contexts/Contexts.h"
#include "diagnostics/ContextsDump.h"
#include "diagnostics/HierarchyDump.h"
#include "engine/Log.h"
#include "engine/platform/Codecs.h"
#include "engine/platform/Files.h"
#include "engine/platform/HostPage.h"
#include "engine/scene/Fields.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/TextField.h"
#include "util/LogUtils.h"

namespace game {

const engine::ComponentClass PlatformDebugBridge::type = engine::Describe<PlatformDebugBridge>("PlatformDebugBridge");

static void Save(const std::string& name, const std::string& text) {
    const std::string path = LogUtils::PathToLogFiles() + "/QA/" + name;
    engine::WriteFile(path, text);
    engine::LogInfo(Format("[PlatformDebugBridge] {0} saved to: {1}", name, path));
}

std::string PlatformDebugBridge::DoHierarchyShow() {
    const std::string text = DumpHierarchy();
    Save("Hierarchy.xml", text);
    return text;
}

std::string PlatformDebugBridge::DoContextDump() {
    const std::string text = DumpContexts(Contexts::sharedInstance().allContexts());
    Save("EcsContexts.json", text);
    return text;
}

static void AnswerPage(const std::string& function, const std::string& text) {
    // Base64 has no quotes, backslashes or line breaks, so the text can stand between quotes
    // without escaping.
    engine::CallPage(function, '"' + engine::ToBase64(text) + '"');
}

PlatformDebugBridge::PlatformDebugBridge()
    : _messages(engine::PageMessages()([this](const engine::PageMessage& message) {
          if (message.name == "GetHierarchy") AnswerPage("page.testing.setHierarchy", DoHierarchyShow());
          if (message.name == "GetEcsData") AnswerPage("page.testing.setEcsData", DoContextDump());
      })) {}

void PlatformDebugBridge::OnFrame() {
    const engine::EventSystem& events = engine::EventSystem::current();
    // While a text field is selected the letters belong to its text; an H in a name would
    // otherwise write a file.
    if (events.selected() && events.selected()->GetComponent<engine::TextField>()) return;
    if (events.wentDown(engine::Key::H)) DoHierarchyShow();
    if (events.wentDown(engine::Key::J)) DoContextDump();

    if (events.wentDown(engine::Key::None)) _lPressed = _oPressed = _gPressed = false;
    // Each key is remembered once it has gone down, so the three may come in any order and over
    // several frames.
    _lPressed |= events.wentDown(engine::Key::L);
    _oPressed |= events.wentDown(engine::Key::O);
    _gPressed |= events.wentDown(engine::Key::G);
    if (!_lPressed || !_oPressed || !_gPressed) return;
    // Cleared so that the next sending needs all three keys again.
    _lPressed = _oPressed = _gPressed = false;
    engine::Log(engine::LogType::Exception, "SEND LOGS");
}

}  // namespace game
