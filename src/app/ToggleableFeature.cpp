/*
 * Joins two switches, its own _isOn and the outer feature's _isOuterOn: Apply activates the base
 * feature only while both are on, and does nothing unless the result changes. InitializeOnce lets
 * the base initialization run a single time, from Initialize or from the first activation.
 */
#include "app/ToggleableFeature.h"

#include "util/Logger.h"

namespace game {

static const Logger logger(typeid(ToggleableFeature));

ToggleableFeature::ToggleableFeature(std::string name, bool isActiveByDefault)
    : _name(std::move(name)), _isOn(isActiveByDefault) {}

void ToggleableFeature::Initialize() {
    // _isActive begins as true, so Apply sees a change here and deactivates the feature without
    // initializing it.
    if (!_isOn) return Apply();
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

void ToggleableFeature::Switch(bool isOn) {
    _isOn = isOn;
    Apply();
}

void ToggleableFeature::Activate() {
    _isOuterOn = true;
    Apply();
}

void ToggleableFeature::Deactivate() {
    _isOuterOn = false;
    Apply();
}

void ToggleableFeature::Apply() {
    const bool isActive = _isOn && _isOuterOn;
    if (isActive == _isActive) return;
    _isActive = isActive;
    logger.Debug("Feature '{0}' was {1}", _name, isActive ? "activated" : "deactivated");
    if (!isActive) return Feature::Deactivate();
    Feature::Activate();
    InitializeOnce("<color=orange>Feature '{0}' is initialized before first execute </color>");
}

void ToggleableFeature::InitializeOnce(const char* message) {
    if (_isInitialized) return;
    logger.Debug(message, _name);
    // Set before the call, so that switching during the initialization can't start it again.
    _isInitialized = true;
    Feature::Initialize();
}

}  // namespace game
