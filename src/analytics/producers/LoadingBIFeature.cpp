/*
 * Subscribes to the notices of five resource loaders and turns them into game events tagged with
 * the type of asset. Notices about sprite atlases and asset bundles that belong to boards also go
 * out as separate reports, with the location and the outcome. The subscriptions are made when the
 * asset bundle loader is set, and are kept with the feature.
 */
#include "app/Features.h"
#include "backend/reports/GameEvents.h"
#include "backend/reports/ReportEvent.h"
#include "contexts/BI.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "engine/rx/Subscription.h"
#include "resources/IAssetBundleLoader.h"
#include "resources/IResourceLoader.h"

namespace game {

using Step = LoadNotice::Step;

static void Note(BIContext& bI, LoadableAssetType type, const LoadNotice& load) {
    // Every step other than Start is noted as finished, a failed load included.
    const bool isStart = load.step == Step::Start;
    const auto event = isStart ? GameEventType::AssetLoadingStarted : GameEventType::AssetLoadingFinished;
    if (BIEntity* note = NoteGameEvent(bI, event, load.item)) note->AddLoadingAssetType(type);
}

/// An address may be that of a board without having the marker that its name stands behind.
static void ReportBoard(Contexts& contexts, const LoadNotice& load, std::string_view marker, const char* event,
                        const char* key) {
    // Looked up with at(), so a step without an entry here would throw.
    static const std::map<Step, const char*> names = {
        {Step::Start, "start"}, {Step::Complete, "success"}, {Step::Error, "failed"}};
    GameFlowContext& gameFlow = contexts.gameFlow();
    // Only what follows the marker is sent: "locations/beach" with the marker "locations/" gives
    // "beach". Without the marker the whole address is sent.
    const std::size_t place = load.item.find(marker);
    ReportEvent(contexts.bI(), event, "board", names.at(load.step),
                {{"location_id", gameFlow.hasStartLevel() ? gameFlow.startLevel().LevelKey : "-1"},
                 {key, place == load.item.npos ? load.item : load.item.substr(place + marker.size())}});
}

/// What the game loads while it runs. How long players wait for a board is told to the server, too.
void LoadingBIFeature(ecs::Feature& events, Contexts& contexts) {
    DIContext& dI = contexts.dI();
    auto& heard = events.Keep<engine::Subscriptions>();

    // The type is captured by value because it is a parameter that is gone when the notices
    // arrive.
    const auto listen = [&](const auto& loader, LoadableAssetType type) {
        heard += loader.notices()([&, type](const LoadNotice& load) { Note(contexts.bI(), type, load); });
    };
    // The handler copies listen, a local that ends with this function, long before the loaders are
    // set.
    events.On("ListenToLoadersSystem", dI, {DIMatcher::AssetBundleLoaderHolder()}, [&, listen] {
        // Ends the earlier subscriptions first, so that setting the loader again doesn't report
        // each load twice.
        heard.End();
        // All the loaders are dereferenced here, so the others must be in place by the time the
        // asset bundle loader is set.
        listen(*dI.spriteLoader(), LoadableAssetType::Image);
        listen(*dI.soundLoader(), LoadableAssetType::Audio);
        listen(*dI.bytesLoader(), LoadableAssetType::Bytes);
        listen(*dI.spriteAtlasLoader(), LoadableAssetType::SpriteAltas);
        listen(*dI.assetBundleLoader(), LoadableAssetType::AssetBundle);
        heard += dI.spriteAtlasLoader()->notices()([&](const LoadNotice& load) {
            if (load.item.find("boards") != load.item.npos)
                ReportBoard(contexts, load, "assets%2f", "atlass_loading", "atlas_name");
        });
        heard += dI.assetBundleLoader()->notices()([&](const LoadNotice& load) {
            if (load.item.starts_with("locations/"))
                ReportBoard(contexts, load, "locations/", "asset_bundle_loading", "asset_bundle_name");
        });
    });
}

}  // namespace game
