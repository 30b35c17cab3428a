/*
 * Checks how the build's data is read from its folder, and which server address belongs to the
 * environment named there.
 */
#include "app/AppData.h"

#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "engine/platform/Files.h"

namespace game {

TEST(AppDataTests, BuildBelongsToTheServerOfItsEnvironment) {
    const TemporaryFolder folder;
    // The folder is still empty here, so this is the default version.
    EXPECT_EQ(ReadAppData(folder.path()).AppVersion, "1.0.0");
    engine::WriteFile(folder / "ApplicationEmbedVariables.json",
                      R"({"appVersion":"2.1.0","applicationEnvironment":"PROD"})");
    const AppDataModel app = ReadAppData(folder.path());
    EXPECT_EQ(app.AppVersion, "2.1.0");
    // The file doesn't mention this version, so its default stays beside the values that were
    // read.
    EXPECT_EQ(app.AssetBundleVersion, "1.0");

    const std::string production = GetUrlForEnvironment(app.ApplicationEnvironment);
    EXPECT_NE(production, GetUrlForEnvironment("QA"));
    EXPECT_EQ(GetUrlForEnvironment("prod"), GetUrlForEnvironment("QA")) << "names are exact";
    // An address in place of a name comes back unchanged.
    EXPECT_EQ(GetUrlForEnvironment("http://localhost:80"), "http://localhost:80");
}

}  // namespace game
