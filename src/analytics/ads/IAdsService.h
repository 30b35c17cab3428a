#pragma once

#include <cstdint>
#include <map>
#include <string>

/// What the game needs of a company that shows videos for a reward. The company itself tells the game's server what has
/// been watched.
namespace game {

/// A video, and what it is worth to the company.
struct InfoComponent;

class IAdsListener {
public:
    virtual ~IAdsListener() = default;

    virtual void OnInitialized() = 0;
    /// Whether one could be shown now, whoever has asked for it.
    virtual void OnVideoAvailable(bool isAvailable) = 0;
    /// The one that the game has asked for.
    virtual void OnVideoReady() = 0;
    virtual void OnVideoLoadingFailed(const std::string& description, int code) = 0;
    virtual void OnVideoOpened() = 0;
    virtual void OnVideoShowFailed(const std::string& description, int code) = 0;
    virtual void OnVideoClicked(const std::string& placement) = 0;
    /// It has been watched to its end.
    virtual void OnVideoRewarded(const std::string& placement) = 0;
    virtual void OnVideoClosed() = 0;
    /// After any of these, if the company says what the video is worth.
    virtual void OnVideoInfo(const InfoComponent& video) = 0;
};

class IAdsService {
public:
    virtual ~IAdsService() = default;

    /// At each start of the game, perhaps several times in a process.
    virtual void Init(std::int64_t playerId, IAdsListener& listener) = 0;
    /// Whether it may use what it knows of the player.
    virtual void SetConsent(bool hasConsent) = 0;
    /// One that is there already is ready at once.
    virtual void LoadRewardedVideo() = 0;
    virtual void ShowRewardedVideo(const std::string& placement) = 0;
    /// Goes to the game's server with the word that the video was watched.
    virtual void SetRewardedParams(const std::map<std::string, std::string>& parameters) = 0;
    virtual void OnApplicationPause(bool isPaused) = 0;
};

}  // namespace game
