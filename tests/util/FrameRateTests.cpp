/*
 * Checks how the frame rate is measured and when slowness is reported. One test runs the
 * performance rules for a single frame and reads the rate from its context; the others give a
 * measurer a config, run frames and count the events in the shared BI context. These add up during
 * a test, so each expected count includes the earlier ones.
 */
#include <gtest/gtest.h>

#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/ExtraArgs.h"
#include "backend/records/FPSMeasurement.h"
#include "backend/records/Ftrs.h"
#include "contexts/BI.h"
#include "contexts/Contexts.h"
#include "contexts/DeviceInfo.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "diagnostics/FPSMeasurer.h"
#include "engine/scene/Stage.h"

namespace game {

FeatureRules PerformanceMonitoringFeature;

TEST(FrameRate, IsCutToWholeFrames) {
    // Only the whole part of the rate is kept: 1/8 is exact in binary and gives 8, while a rate a
    // hair below 60 gives 59. The last rate, about a million million, is beyond an int and is
    // expected as the lowest one.
    const std::pair<double, int> cases[] = {{1. / 8, 8}, {1. / 60, 59}, {1e-12, std::numeric_limits<int>::min()}};
    for (const auto& [frameTime, rate] : cases) {
        engine::Stage stage{engine::Clock(frameTime)};
        stage.BeginFrame();
        Contexts contexts;
        ecs::Feature performance;
        PerformanceMonitoringFeature(performance, contexts);
        performance.Execute();
        EXPECT_EQ(contexts.deviceInfo().currentFrameRate().Value, rate);
    }
}

/// 20 frames a second, and 25 wanted.
class FPSMeasurerTest : public testing::Test {
protected:
    FPSMeasurerTest() { engine::SceneObject::Create("FPS").AddComponent<FPSMeasurer>(); }
    ~FPSMeasurerTest() override {
        contexts.bI().Reset();
        contexts.gameInfo().Reset();
    }

    void Configure(bool isOn, float timeout = 3) {
        auto config = std::make_shared<ConfigSignature>();
        config->Ftrs = std::make_shared<Ftrs>();
        config->Ftrs->FPSmesure.E = isOn;
        config->ExtraArgs = std::make_shared<ExtraArgs>();
        // In order: the rate wanted, the seconds of slowness before a report, the reports allowed
        // in a period and the length of that period in seconds.
        config->ExtraArgs->FPSMeasurement = std::make_shared<FPSMeasurement>(FPSMeasurement{25, timeout, 2, 60});
        contexts.gameInfo().ReplaceConfig(config);
    }

    std::size_t ReportsAfter(int seconds) {
        // Twenty frames of 0.05 seconds make one second.
        for (int frame = 0; frame < seconds * 20; frame++) {
            stage.BeginFrame();
            stage.RunHooks();
        }
        return contexts.bI().entities().size();
    }

    engine::Stage stage{engine::Clock(.05)};
    Contexts& contexts = Contexts::sharedInstance();
};

TEST_F(FPSMeasurerTest, ReportsLongSlownessTwiceAPeriod) {
    Configure(true);
    // The checks fall at 2, 4, 59 and 62 seconds. The first report needs 3 seconds of slowness,
    // the second uses up what the minute allows, and the third comes only when a new minute has
    // begun.
    EXPECT_EQ(ReportsAfter(2), 0);
    EXPECT_EQ(ReportsAfter(2), 1);
    EXPECT_EQ(contexts.bI().entities()[0].bIEventAmount().Value, 20);
    EXPECT_EQ(ReportsAfter(55), 2);
    EXPECT_EQ(ReportsAfter(3), 3);
}

TEST_F(FPSMeasurerTest, FollowsItsSwitch) {
    Configure(false);
    EXPECT_EQ(ReportsAfter(10), 0);
    // A timeout of 0 keeps the measurer silent even though its switch is on.
    Configure(true, 0);
    EXPECT_EQ(ReportsAfter(10), 0);
    Configure(true);
    // Frames run during a pause lead to no report, however many they are. Once it ends, 4 seconds
    // are enough for one.
    stage.Pause(true);
    EXPECT_EQ(ReportsAfter(10), 0);
    stage.Pause(false);
    EXPECT_EQ(ReportsAfter(4), 1);
}

}  // namespace game
