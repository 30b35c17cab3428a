/*
 * Redirects the engine's reading of asset texts to a map in memory, so that tests can load views
 * and collect their mistakes without a folder of files.
 */
#pragma once

#include "Stepped.h"
#include "engine/scene/Fields.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewNode.h"

/// A stage whose view files a test writes itself.
class Views : public Stepped {
protected:
    Views() {
        files["palette.xml"] = "<Palette><Color name='brass' value='#CC9933'/></Palette>";
        engine::ReadAssetTextsFrom([this](const std::string& path) {
            const auto found = files.find(path);
            return found == files.end() ? std::nullopt : std::optional(found->second);
        });
    }
    // The reader set above captures this fixture, so it must be replaced before the map goes.
    ~Views() override { engine::ReadAssetTextsFrom(engine::AssetTextsOfFolder("assets")); }

    engine::SceneObject& Load(std::string text) {
        // Each Load adds an entry, so the growing size gives a fresh name: "v1" first, after the
        // palette.
        const std::string name = "v" + std::to_string(files.size());
        files["views/" + name + ".xml"] = std::move(text);
        return engine::LoadView(name);
    }

    std::string MistakesOf(std::string text) {
        try {
            Load(std::move(text));
        } catch (const engine::ViewError& error) {
            return error.what();
        }
        return "none";
    }

    std::map<std::string, std::string> files;
};
