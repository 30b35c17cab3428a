/*
 * Turns addresses into pictures or text, with a second way to go when the first fails. Pictures
 * may be tried in a native format before the ordinary one, and downloads move from the main static
 * domain to the secondary one after the first attempt. Both count on being subscribed to again:
 * what has been tried is kept outside the subscription, so each retry picks up where the last one
 * failed.
 */
#include "resources/Downloads.h"

#include <filesystem>

#include "app/BuildSettings.h"
#include "backend/http/WebRequestCore.h"
#include "backend/records/CustomInitInfo.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "gameinfo/FeatureSwitches.h"
#include "resources/IResourceLoader.h"
#include "resources/PvrImage.h"
#include "util/Format.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("Downloads");

// The try covers the whole body, and the error is thrown again with the address in it, since the
// decoder's own message needn't tell which picture was bad.
engine::SpritePtr ToSprite(const std::string& url, const std::string& file) try {
    return engine::Sprite::Of(engine::Texture::Decode(url, file));
} catch (const engine::PictureError& error) {
    throw engine::PictureError(Format("Can't process texture - bogus texture! {0}: {1}", url, error.what()));
}

engine::SpritePtr PackedPicture(const std::string& url) {
    static constexpr std::string_view Folder = "/art/";
    // The last "/art/" counts, and what follows it without the extension is the sprite's name:
    // "x/art/boards/white.png" gives "boards/white". An address without that folder gives null.
    const std::size_t place = url.rfind(Folder);
    if (place == url.npos) return nullptr;
    return engine::Sprite::Find(std::filesystem::path(url.substr(place + Folder.size())).replace_extension());
}

engine::Observable<engine::SpritePtr> LoadPicture(Contexts& contexts, const std::string& url) {
    // No address means no picture, which is an answer and not a failure.
    if (url.empty()) return engine::rx::Just(engine::SpritePtr());
    return contexts.dI().spriteLoader()->LoadFromUrl(url, {});
}

static engine::Observable<engine::SpritePtr> LoadPvr(Contexts& contexts, const std::string& url) {
    // "boards/white.png" becomes "boards/etc2/white.pvr". Without a slash, npos + 1 wraps to 0,
    // and the whole address is taken as the file name.
    const std::size_t name = url.rfind('/') + 1;
    const std::string native =
        url.substr(0, name) + "etc2/" + std::filesystem::path(url.substr(name)).stem().string() + ".pvr";
    return contexts.dI()
        .bytesLoader()
        ->LoadFromUrl(native, {}, 1, {}, {})
        .Map([&contexts, native](const std::vector<std::uint8_t>& file) {
            contexts.dI().bytesLoader()->UnloadFromUrl(native);
            return engine::Sprite::Of(std::make_shared<engine::Texture>(native, ReadPvr({file.begin(), file.end()})));
        });
}

engine::Observable<engine::SpritePtr> LoadNativePicture(Contexts& contexts, const std::string& url) {
    // The native format is tried only on Android, with the feature on, for a web address whose
    // picture doesn't come with the game. All else takes the ordinary way.
    if (!IsNativeTexturesFeatureOn(contexts.gameInfo()) || BuildSettings::CurrentPlatform() != BuildPlatform::Android ||
        !url.starts_with("http") || PackedPicture(url))
        return LoadPicture(contexts, url);
    const auto attempt = [&contexts, url,
                          hasFailed = std::make_shared<bool>()](const engine::Observer<engine::SpritePtr>& observer) {
        const auto onFailure = [=](std::exception_ptr failure) {
            // Only the first failure is logged here, and it switches the following attempts to the
            // ordinary picture.
            if (!std::exchange(*hasFailed, true))
                logger.Error("failed to load native texture from {0}: {1}", url, engine::WhatOf(failure));
            observer.failed(failure);
        };
        return (*hasFailed ? LoadPicture : LoadPvr)(contexts, url)(
            [observer](const engine::SpritePtr& sprite) { observer.next(sprite); }, onFailure,
            [observer] { observer.completed(); });
    };
    // Two attempts: the native texture, then the ordinary picture. The flag belongs to the
    // observable, so a new subscription after a failure goes straight to the ordinary one.
    return engine::Observable<engine::SpritePtr>(attempt).Retry(2);
}

std::string Downloads::AddressFor(int attempt, const std::string& url) const {
    GameInfoContext& gameInfo = _contexts.gameInfo();
    const CustomInitInfo* info = gameInfo.hasCustomInitInfo() ? gameInfo.customInitInfo().Info.get() : nullptr;
    // An empty domain has to be ruled out, because find would report it at position 0 and the
    // secondary domain would be put in front of the address.
    if (attempt == 0 || !info || info->MainStaticDomain.empty()) return url;
    const std::size_t place = url.find(info->MainStaticDomain);
    if (place == std::string::npos) return url;
    // With "one" as the main domain and "two" as the secondary, "one/x.png" becomes "two/x.png".
    // Only the first occurrence is replaced, and the caller's address is left unchanged.
    return std::string(url).replace(place, info->MainStaticDomain.size(), info->SecondaryStaticDomain);
}

engine::Observable<std::string> Downloads::Attempts(const std::string& url, const Progress& progress) const {
    // Counted outside the observable, so each subscription is the next attempt: the first uses the
    // address as given, a retry the secondary domain.
    const auto attempt = std::make_shared<int>(0);
    return engine::Observable<std::string>([=, this](const engine::Observer<std::string>& observer) {
        const std::string address = AddressFor((*attempt)++, url);
        const auto answered = [=](const engine::HttpAnswer& answer) {
            if (!answer.isSuccess())
                return observer.failed(std::make_exception_ptr(ErrorOf("load data from", address, answer)));
            observer.next(answer.body);
            observer.completed();
        };
        const auto received = [=](std::int64_t count, std::int64_t length) {
            // Without a known length there is no share to report, and a length of zero would be
            // divided by.
            if (progress && length > 0) progress(static_cast<float>(count) / static_cast<float>(length));
        };
        const auto call = std::make_shared<engine::HttpCall>(engine::HttpRequest{address}, answered, received);
        // The function does nothing, but it holds the call. Without it the last pointer would go
        // at the return, and the request would end with it.
        return engine::Subscription([call] {});
    });
}

}  // namespace game
