/*
 * Checks that files are replaced as a whole or left as they were, and that preferences built on
 * them survive restarts, damage and failed saves. Each test works in a temporary folder and
 * reopens the same path to see what really reached the disk.
 */
#include "engine/platform/Files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "TemporaryFolder.h"
#include "engine/platform/Preferences.h"

namespace engine {

TEST(Files, ReplaceTheOldContentAsAWhole) {
    const TemporaryFolder folder;
    const std::string path = folder / "new/folder/file";
    EXPECT_EQ(ReadFile(path), std::nullopt);
    WriteFile(path, "first");
    // The length is given because the text contains a null character, at which a plain literal
    // would end.
    WriteFile(path, std::string("a\0b", 3));
    AppendToFile(path, "c");
    EXPECT_EQ(ReadFile(path), std::string("a\0bc", 4));

    struct stat info;
    stat(path.c_str(), &info);
    EXPECT_EQ(info.st_mode & 0777, 0600);
}

TEST(Files, KeepTheOldContentWhenWritingFails) {
    const TemporaryFolder folder;
    const std::string path = folder / "taken";
    // Makes "taken" a folder, which a file can't replace. It must be the one entry left
    // afterwards, without a partly written file beside it.
    WriteFile(path + "/file", "old");
    EXPECT_THROW(WriteFile(path, "new"), std::system_error);
    EXPECT_EQ(ReadFile(path + "/file"), "old");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path()), {}), 1) << "a part was left behind";
}

TEST(Preferences, LastFromRunToRun) {
    const TemporaryFolder folder;
    const std::string path = folder / "preferences";
    {
        Preferences preferences(path);
        preferences.SetInt("ShareEnabled", -3);
        preferences.SetString("ChosenAccount", "\"é\"\n");
        preferences.SetString("Deleted", "x");
        preferences.Save();
        // Comes after Save, so the deletion has to reach the file without another call to it, at
        // the latest when the block ends.
        preferences.DeleteKey("Deleted");
    }
    const Preferences preferences(path);
    EXPECT_EQ(preferences.GetInt("ShareEnabled"), -3);
    EXPECT_EQ(preferences.GetString("ChosenAccount"), "\"é\"\n");
    EXPECT_FALSE(preferences.HasKey("Deleted"));
    EXPECT_EQ(preferences.GetString("Deleted", "default"), "default");
}

TEST(Preferences, OutliveADamagedFile) {
    const TemporaryFolder folder;
    const std::string path = folder / "preferences";
    Preferences(path).SetInt("ShareEnabled", 1);
    // Empty, cut short, not an object, and a value of the wrong type. In each round the number
    // must come from the copy, which therefore has to outlast the damage, while the bad text is
    // put aside.
    for (const char* damaged : {"", "{\"ShareEnabled\":1", "[1]", "{\"ShareEnabled\":[]}"}) {
        WriteFile(path, damaged);
        EXPECT_EQ(Preferences(path).GetInt("ShareEnabled"), 1);
        EXPECT_EQ(ReadFile(path + ".damaged"), damaged);
        EXPECT_EQ(Preferences(path).GetInt("ShareEnabled"), 1) << "also from then on";
    }
    std::filesystem::remove(path);
    EXPECT_EQ(Preferences(path).GetInt("ShareEnabled"), 1);
    WriteFile(path, "damaged");
    WriteFile(path + ".copy", "damaged");
    EXPECT_FALSE(Preferences(path).HasKey("ShareEnabled"));
}

TEST(Preferences, AreSavedAsSoonAsTheDiskHasRoom) {
    const TemporaryFolder folder;
    const std::string path = folder / "full/preferences";
    WriteFile(folder / "full", "no folder");
    {
        Preferences preferences(path);
        preferences.SetInt("ShareEnabled", 1);
        preferences.Save();
        std::filesystem::remove(folder / "full");
        // Nothing has changed since the failed attempt, so the preferences must remember that they
        // are still unsaved. The file is read while the first object lives, which shows that this
        // call wrote it and not the destructor.
        preferences.Save();
        EXPECT_EQ(Preferences(path).GetInt("ShareEnabled"), 1);
    }
}

}  // namespace engine
