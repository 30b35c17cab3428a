#pragma once

#include "backend/http/ParallelActionsScheduler.h"
#include "engine/assets/Assets.h"
#include "util/TimeSpan.h"

namespace game {

class Contexts;

/// The picture in a PNG or JPEG file; throws when it is damaged.
engine::SpritePtr ToSprite(const std::string& url, const std::string& file);

/// The one that has come with the game, if the address is of such a picture: null otherwise.
engine::SpritePtr PackedPicture(const std::string& url);

/// Null if there is no address.
engine::Observable<engine::SpritePtr> LoadPicture(Contexts& contexts, const std::string& url);
/// The form that a phone keeps in its graphics memory, if the server has one: "boards/etc2/inn.pvr" for
/// "boards/inn.png".
engine::Observable<engine::SpritePtr> LoadNativePicture(Contexts& contexts, const std::string& url);

/// Gets files from the content servers, a few at a time. When the main server fails, the next attempts ask the second
/// one.
class Downloads {
public:
    using Progress = std::function<void(float)>;

    explicit Downloads(Contexts& contexts) : _contexts(contexts) {}

    /// What an attempt of that number, from 0, asks for.
    std::string AddressFor(int attempt, const std::string& url) const;

    /// What convert makes of the file. Where it throws, the attempt has failed too.
    template <class TConvert>
    auto Load(const std::string& url, const TConvert& convert, std::function<void(std::exception_ptr)> onRetryError,
              int retryCount, TimeSpan delay, const Progress& progress) {
        return _scheduler.DoRequest(
            Attempts(url, progress).Map(convert).Retry(retryCount, delay.totalSeconds(), std::move(onRetryError)));
    }

private:
    /// Each subscription is an attempt.
    engine::Observable<std::string> Attempts(const std::string& url, const Progress& progress) const;

    Contexts& _contexts;
    /// So many at once on every network.
    ParallelActionsScheduler _scheduler{3};
};

}  // namespace game
