#include "app/ToggleableFeature.h"

#include "util/Logger.h"

namespace game {

static const Logger logger(typeid(ToggleableFeature));

ToggleableFeature::ToggleableFeature(std::string name, bool isActiveByDefault)
    : _name(std::move(name)), _isActiveByDefault(isActiveByDefault) {}

void ToggleableFeature::Initialize() {
    if (!_isActiveByDefault) return Deactivate();
    logger.Debug("Feature '{0}' is active by default", _name);
    InitializeOnce("Feature '{0}' is initialized");
}

/// The rule comes first, so that what it switches on collects from this frame on.
void ToggleableFeature::Execute() {
    if (_rule) _rule->Execute();
    Feature::Execute();
}

void ToggleableFeature::TearDown() {
    if (_rule) _rule->Deactivate();
    Feature::TearDown();
}

void ToggleableFeature::Activate() {
    if (_isActive) return;
    logger.Debug("Feature '{0}' was activated", _name);
    _isActive = true;
    Feature::Activate();
    InitializeOnce("<color=orange>Feature '{0}' is initialized before first execute </color>");
}

void ToggleableFeature::Deactivate() {
    if (!_isActive) return;
    logger.Debug("Feature '{0}' was deactivated", _name);
    _isActive = false;
    Feature::Deactivate();
}

void ToggleableFeature::InitializeOnce(const char* message) {
    if (_isInitialized) return;
    logger.Debug(message, _name);
    _isInitialized = true;
    Feature::Initialize();
}

}  // namespace game
