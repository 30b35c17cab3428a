/*
 * Measures how long a request takes to read a configuration of half a megabyte of JSON. The text
 * is made once, by writing ever more levels until it is long enough. Each round then hands the
 * same text to a fresh request.
 */
#include <benchmark/benchmark.h>

#include "backend/http/RequestBase.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/CustomSetting.h"
#include "backend/records/Ftrs.h"
#include "backend/records/Level.h"
#include "backend/records/UserInfo.h"
#include "backend/requests/GetConfigRequest.h"
#include "contexts/Contexts.h"
#include "engine/scene/Stage.h"

namespace game {

static std::string ConfigurationOf(std::size_t size) {
    RootObject root;
    root.Config = std::make_shared<ConfigSignature>();
    root.Config->Ftrs = std::make_shared<Ftrs>();
    root.Config->UserInfo = std::make_shared<UserInfo>();
    std::string text;
    // The whole root is written anew after every 20 levels, so the text ends at the first such
    // step that reaches the size. A size of 0 would give an empty text.
    while (text.size() < size) {
        for (int i = 0; i < 20; ++i) {
            Level board;
            board.LevelId = static_cast<int>(root.Config->Levels.size());
            board.LevelName = "Royal Palace";
            // JSON has to escape these quotes, so the reader meets escapes too.
            board.Description = "Where \"kings\" play";
            board.Icon = "https://cdn.example.com/boards/royal_palace.png";
            board.CustomSettingsData = std::make_shared<CustomSetting>();
            board.CustomSettingsData->Points = std::vector(24, -2);
            root.Config->Levels.push_back(board);
        }
        text = WriteJson(root);
    }
    return text;
}

/// At most 10 ms.
static void ReadConfigurationOf500KB(benchmark::State& state) {
    engine::Stage stage;
    Contexts contexts;
    const std::string text = ConfigurationOf(500'000);
    for (auto _ : state) {
        Request<GetConfigRequest> request({});
        request.OnReceive(text, contexts);
        benchmark::DoNotOptimize(request.Response);
    }
}
BENCHMARK(ReadConfigurationOf500KB)->Unit(benchmark::kMillisecond);

}  // namespace game
