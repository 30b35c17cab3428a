/*
 * Spins a wheel and has it stop at given angles, for each of twelve pairs of speed and angle. The
 * same wheel serves them all, so each run begins where the last one ended.
 */
#include "ui/widgets/Turning.h"

#include <cmath>

#include "engine/Stepped.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewNode.h"

namespace game {

using TurningTests = Stepped;

TEST_F(TurningTests, StopsInTimeExactlyWhereItIsToldAndNeverTurnsBack) {
    engine::ReadAssetTextsFrom([](const std::string&) { return "<View><Object><Turning/></Object></View>"; });
    auto& wheel = *engine::LoadView("Wheel").GetComponentInChildren<Turning>();
    const auto angle = [&] { return wheel.transform().localAngles().z; };
    Frame();
    for (const float speed : {-700.f, 90.f, 0.f})
        for (const float end : {0.f, 45.f, -135.f, 180.f}) {
            wheel.Turn(speed);
            Frames(13);
            wheel.StopAt(end, 4);
            for (int frame = 0; frame < 39; ++frame) {
                const float before = angle();
                Frame();
                // The remainder puts the step between -180 and 180, so going from 350 to 10 counts
                // as +20. Times the speed, only a step backwards is negative; at speed 0 the
                // product is 0.
                EXPECT_GE(std::remainder(angle() - before, 360.f) * speed, 0) << speed << " to " << end;
            }
            Frames(2);
            EXPECT_EQ(std::remainder(angle() - end, 360.f), 0) << "from " << speed;
        }
    engine::ReadAssetTextsFrom(engine::AssetTextsOfFolder("assets"));
}

}  // namespace game
