#pragma once

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "engine/Log.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Layout.h"

/// A stage of its own for each test, ten frames a second, with what the log was told.
class Stepped : public testing::Test {
protected:
    Stepped() {
        _listener =
            engine::AddLogListener([this](engine::LogType type, const std::string& message, const std::string&) {
                if (type != engine::LogType::Log) complaints.push_back(message);
            });
    }
    ~Stepped() override { engine::RemoveLogListener(_listener); }

    void Frame() {
        stage.BeginFrame();
        stage.RunHooks();
        stage.RunAnimators();
        engine::LayoutRule::ArrangeAll();
        stage.RunLateHooks();
        stage.EndFrame();
    }
    void Frames(int count) {
        while (count-- > 0) Frame();
    }

    std::vector<std::string> complaints;
    engine::Stage stage{engine::Clock(.1)};

private:
    int _listener;
};
