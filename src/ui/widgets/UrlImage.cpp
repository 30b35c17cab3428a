#include "ui/widgets/UrlImage.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/rx/Observable.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"

namespace game {

const engine::ComponentClass UrlImage::type =
    engine::Describe<UrlImage>("UrlImage", {{"hourglass", &UrlImage::_hourglass, engine::Optional}});

void UrlImage::Show(const std::string& url, const char* fault) {
    static const Logger logger(typeid(UrlImage));
    static constexpr int Attempts = 3;
    if (!_standIn) _standIn = _hourglass ? nullptr : object().GetComponent<engine::Image>()->sprite();
    if (!url.empty() && url == _url) return;
    _url = url;
    // The earlier load has to end here, or its picture could come late and replace the newer one.
    _loading.End();
    Set(*_standIn);
    if (url.empty()) return;
    const auto onRetry = [url](std::exception_ptr failure) {
        logger.Warning("Retry load texture at url: {0}: {1}", url, engine::WhatOf(failure));
    };
    // Forgetting the address lets the next Show try the same one again.
    const auto failed = [this, fault](std::exception_ptr) { logger.Error(fault, std::exchange(_url, {})); };
    IResourceLoader<engine::SpritePtr>& loader = *Contexts::sharedInstance().dI().spriteLoader();
    _loading = loader.LoadFromUrl(url, onRetry, Attempts, TimeSpan::FromSeconds(1), {})(
        [this](const engine::SpritePtr& sprite) { Set(sprite); }, failed);
}

void UrlImage::Set(const engine::SpritePtr& sprite) {
    auto& image = *object().GetComponent<engine::Image>();
    image.sprite(sprite);
    // Without a picture it would be a plain area.
    image.enabled(sprite != nullptr);
    if (_hourglass) _hourglass->SetActive(!sprite);
}

}  // namespace game
