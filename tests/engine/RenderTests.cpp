/*
 * Checks pictures on their way from file to screen, and the window's input. The first tests work
 * in memory: PNG files go out and back, damaged ones are refused or replaced, and places are dealt
 * out of a square. The drawing tests share one hidden window but get a fresh renderer each, put
 * textures between Begin and End and compare single pixels that Read gives back. Drawing counts y
 * upwards and a Picture counts rows from the top, so row 62 of 64 lies just above y = 1.
 */
#include <SDL.h>

#include <cstdlib>
#include <random>

#include "Stepped.h"
#include "engine/platform/Window.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shelves.h"
#include "engine/render/Texture.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using RenderTests = Stepped;

// Alpha is in the highest byte, then red, green and blue.
constexpr std::uint32_t Red = 0xFFFF0000, Green = 0xFF00FF00, Blue = 0xFF0000FF;

std::string PngOf(const Picture& picture) {
    const std::vector<std::byte> file = EncodePng(picture);
    return {reinterpret_cast<const char*>(file.data()), file.size()};
}

/// Draws into a window that nobody sees. It stays open, since opening one takes long.
class DrawingTests : public Stepped {
protected:
    static void SetUpTestSuite() {
        // The last argument, 0, keeps a driver that was already chosen outside. This has to come
        // before the window, since SDL reads it when its video starts.
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        if (!window) window = new Window("test", 64, 64);
    }
    void SetUp() override { renderer.emplace(); }

    // The corners go round from the lower left. The first texture pair has 1 on the lower edge,
    // because a picture's rows run downwards; the second pair grows upwards with the area.
    void Put(const std::shared_ptr<Texture>& texture, Rectangle area, const Look& look = {}) {
        const Vertex corners[] = {{{area.x, area.y}, {0, 1}, {0, 0}},
                                  {{area.right(), area.y}, {1, 1}, {1, 0}},
                                  {{area.right(), area.top()}, {1, 0}, {1, 1}},
                                  {{area.x, area.top()}, {0, 0}, {0, 1}}};
        renderer->Draw(texture, corners, look);
    }

    static std::shared_ptr<Texture> Plain(std::uint32_t color, int side = 8) {
        return std::make_shared<Texture>("plain", Picture(side, side, color));
    }

    inline static Window* window = nullptr;
    std::optional<Renderer> renderer;
};

}  // namespace

TEST_F(RenderTests, PicturesSurvivePng) {
    Picture picture(3, 2);
    picture.pixels = {Red, Green, Blue, 0, 0x80402010, 0xFFFFFFFF};
    const Picture read = DecodePicture(EncodePng(picture));
    EXPECT_EQ(read.width, 3);
    EXPECT_EQ(read.pixels, picture.pixels);
}

TEST_F(RenderTests, ADamagedPictureIsNamedAndReplaced) {
    Picture noise(40, 30);
    std::minstd_rand random;
    // Noise hardly compresses, so the file is far longer than 500 bytes and the cuts below lose
    // real data.
    for (std::uint32_t& pixel : noise.pixels) pixel = 0xFF000000 | random();
    const std::string good = PngOf(noise);
    std::string flipped = good, huge = good;
    flipped[good.size() / 2] ^= 255;
    // Byte 16 is the highest of the width in a PNG header, so 40 becomes 0x7F000028, over two
    // thousand million.
    huge[16] = 0x7F;

    for (const std::string& file : {std::string(), good.substr(0, 500), good.substr(0, 20), flipped, huge,
                                    std::string("<html>404</html>"), std::string("\xFF\xD8\xFF half a photo")}) {
        EXPECT_THROW(Texture::Decode("avatar 7", file), PictureError);
        complaints.clear();
        // Decode throws, while a texture that was promised as 40 by 30 complains once with its
        // name and shows a substitute.
        const Texture texture("avatar 7", 40, 30, {"", file});
        EXPECT_NE(texture.picture().at(0, 0), texture.picture().at(20, 0)) << "a chequered field";
        EXPECT_THAT(complaints, ElementsAre(HasSubstr("avatar 7")));
    }
    EXPECT_EQ(Texture::Decode("good", good)->width(), 40);
}

/// It is decoded later, when nobody could load it again.
TEST_F(RenderTests, HalfALargePictureIsDamagedAtOnce) {
    const std::string whole = PngOf(Picture(400, 300, Green));
    EXPECT_EQ(Texture::Decode("whole", whole)->width(), 400);
    // The cut file still has its whole header, so reading the size isn't enough to notice the
    // damage.
    EXPECT_THROW(Texture::Decode("half", whole.substr(0, whole.size() / 2)), PictureError);
}

TEST_F(RenderTests, ShelvesNeverGiveARoomTwiceAndReuseIt) {
    constexpr int Side = 256;
    Shelves shelves(Side);
    struct Taken {
        Shelves::Spot spot;
        int width, height;
    };
    std::vector<Taken> taken;
    std::minstd_rand random(7);
    for (int step = 0; step < 5000; ++step) {
        const int width = 4 + static_cast<int>(random() % 60), height = 4 + static_cast<int>(random() % 30);
        if (const auto spot = shelves.Take(width, height)) {
            ASSERT_LE(spot->x + width, Side);
            ASSERT_LE(spot->y + height, Side);
            for (const Taken& other : taken) {
                // Two rectangles are apart if one lies wholly beside, above or below the other;
                // touching edges are allowed.
                ASSERT_TRUE(spot->x >= other.spot.x + other.width || other.spot.x >= spot->x + width ||
                            spot->y >= other.spot.y + other.height || other.spot.y >= spot->y + height);
            }
            taken.push_back({*spot, width, height});
        } else {
            for (int i = 0; i < 20 && !taken.empty(); ++i) {
                std::swap(taken[random() % taken.size()], taken.back());
                shelves.Free(taken.back().spot, taken.back().width);
                taken.pop_back();
            }
        }
    }
    for (const Taken& each : taken) shelves.Free(each.spot, each.width);
    // With everything returned, the whole square must be one free place again and not stay cut
    // into shelves.
    EXPECT_TRUE(shelves.Take(Side, Side));
}

TEST_F(DrawingTests, PicturesBlendWithoutShiningIntoTheirNeighbours) {
    const auto red = Plain(Red), green = Plain(Green), half = Plain(0x80008000);
    renderer->Begin(64, 64, {0, 0, 1, 1});
    Put(red, {0, 0, 32, 64});
    Put(green, {32, 0, 32, 2}, {.shrink = 4});
    Put(half, {0, 32, 16, 32});
    Put(red, {48, 32, 16, 32}, {.color = {1, 1, 1, .5f}, .isAdditive = true});
    renderer->End();
    // One draw call for all four, so ordinary, shrunken and additive pictures must not need a
    // change of state between them.
    EXPECT_EQ(renderer->drawCalls(), 1);

    const Picture picture = renderer->Read(64, 64);
    EXPECT_EQ(picture.at(31, 60), Red) << "up to its very edge";
    EXPECT_EQ(picture.at(32, 62), Green) << "a smaller copy has nothing but its own colour";
    EXPECT_EQ(picture.at(40, 10), Blue);
    // Pixels hold their colour already multiplied by alpha: over red, the 0x80 of green is added
    // as it is and red keeps 255 - 128 = 127, or 7F. Additive red at half strength adds 80 and
    // leaves the blue at FF.
    EXPECT_EQ(picture.at(8, 8), 0xFF7F8000);
    EXPECT_EQ(picture.at(56, 8), 0xFF8000FF);
}

TEST_F(DrawingTests, PagesGrowAndForgetWithoutMixingPicturesUp) {
    std::vector<std::shared_ptr<Texture>> many;
    // Twelve greys from 0xFF000000 to 0xFFB0B0B0 and one red, so a picture that is mixed up shows
    // by its colour. The second round has to cope with whatever the first left in the pages.
    for (std::uint32_t i = 0; i < 12; ++i) many.push_back(Plain(0xFF000000 | i * 0x101010, 900));
    many.push_back(Plain(Red, 1500));
    for (int round = 0; round < 2; ++round) {
        renderer->Begin(64, 64, {0, 0, 1, 1});
        for (std::size_t i = 0; i < many.size(); ++i) Put(many[i], {static_cast<float>(i) * 4, 0, 4, 4});
        renderer->End();
        const Picture picture = renderer->Read(64, 64);
        for (int i = 0; i < static_cast<int>(many.size()); ++i)
            EXPECT_EQ(picture.at(i * 4 + 2, 62), many[i]->picture().at(0, 0)) << i;
    }
}

TEST_F(DrawingTests, LargePicturesComeBackAfterOthersTookTheirTexture) {
    const auto first = Plain(Red, 1500), second = Plain(Green, 1500);
    const auto draw = [&](const std::shared_ptr<Texture>& left, const std::shared_ptr<Texture>& right) {
        renderer->Begin(64, 64, {});
        Put(left, {0, 0, 32, 64});
        Put(right, {32, 0, 32, 64});
        renderer->End();
    };
    // Each in turn is drawn alone for 100 frames, during which the other goes unused and may lose
    // its texture. The frame after that needs both at once.
    for (const auto& seen : {first, second, first})
        for (int frame = 0; frame < 100; ++frame) draw(seen, seen);
    draw(first, second);
    const Picture picture = renderer->Read(64, 64);
    EXPECT_EQ(picture.at(10, 10), Red);
    EXPECT_EQ(picture.at(50, 10), Green);
}

TEST_F(DrawingTests, APictureKeptSmallIsSharpWhereItIsShownLarge) {
    Picture stripes(32, 32);
    // The width is even, so i % 2 goes by column: blue and red stripes one pixel wide. Shrunk to a
    // quarter they blend to 0xFF800080, while at full size column 8 stays blue and column 9 red.
    for (std::size_t i = 0; i < stripes.pixels.size(); ++i) stripes.pixels[i] = i % 2 ? Red : Blue;
    const auto texture = std::make_shared<Texture>("stripes", stripes);
    texture->density = 2;
    renderer->density = .5f;
    renderer->Begin(64, 64, {});
    Put(texture, {0, 0, 8, 8}, {.shrink = 4});
    Put(texture, {32, 0, 32, 32});
    renderer->End();
    const Picture seen = renderer->Read(64, 64);
    EXPECT_EQ(seen.at(4, 60), 0xFF800080);
    EXPECT_EQ(seen.at(40, 50), Blue);
    EXPECT_EQ(seen.at(41, 50), Red);
}

TEST_F(DrawingTests, PreparedPicturesAppearAndDamagedOnesAreNamed) {
    const auto good = std::make_shared<Texture>("good", 400, 300, PictureFile{"", PngOf(Picture(400, 300, Green))});
    const auto damaged = std::make_shared<Texture>("damaged", 400, 300, PictureFile{"", "no picture"});
    renderer->Begin(64, 64, {});
    // Both are prepared and then drawn, yet the damaged one may complain only once, and the good
    // one has to be there in this very frame.
    for (const auto& texture : {good, damaged}) Renderer::Prepare(texture);
    Put(good, {0, 0, 32, 64});
    Put(damaged, {32, 0, 32, 64});
    renderer->End();
    EXPECT_EQ(renderer->Read(64, 64).at(10, 10), Green);
    EXPECT_THAT(complaints, ElementsAre(HasSubstr("damaged")));
}

TEST_F(DrawingTests, PicturesOutliveTheirRenderer) {
    const auto small = Plain(Red), large = Plain(Green, 1500);
    for (int round = 0; round < 2; ++round) {
        // Destroys the old renderer before making the next, so textures that were drawn before
        // have to be taken up anew.
        renderer.emplace();
        renderer->Begin(64, 64, {0, 0, 1, 1});
        Put(small, {0, 0, 32, 64});
        Put(large, {32, 0, 32, 64});
        renderer->End();
        const Picture picture = renderer->Read(64, 64);
        EXPECT_EQ(picture.at(10, 10), Red);
        EXPECT_EQ(picture.at(50, 10), Green);
    }
}

TEST_F(DrawingTests, MaterialsAndTargetsKeepPicturesUpright) {
    Picture twoRows(8, 8, Red);
    // 32 pixels are four rows of eight: red above, blue below. Anything turned over on its way
    // through a target would swap them.
    std::fill(twoRows.pixels.begin() + 32, twoRows.pixels.end(), Blue);
    const auto texture = std::make_shared<Texture>("rows", twoRows);
    const auto target = Texture::Target("target", 64, 64), copy = Texture::Target("copy", 64, 64);
    renderer->Begin(64, 64, {}, target);
    Put(texture, {0, 0, 64, 64});
    renderer->End();
    renderer->Copy(target, copy, Material::Find("blur").get());
    const Picture blurred = renderer->Read(64, 64, copy);
    EXPECT_GT(blurred.at(32, 2) >> 16 & 255, 200u) << "red stays above";
    EXPECT_GT(blurred.at(32, 61) & 255, 200u);
    EXPECT_NEAR(blurred.at(32, 32) & 255, 128, 40);

    // Top and bottom colour for each material. Grey weighs the channels: 0x4C is 76, about 0.3 of
    // 255 for red, and 0x1C is 28, about 0.11 for blue. The other three leave these colours alone.
    const std::uint32_t expected[][2] = {{0xFF4C4C4C, 0xFF1C1C1C}, {Red, Blue}, {Red, Blue}, {Red, Blue}};
    const char* names[] = {"grey", "hsv", "reel", "outline"};
    for (int i = 0; i < 4; ++i) {
        renderer->Begin(64, 64, {});
        Put(texture, {0, 0, 64, 64}, {.material = Material::Find(names[i]).get()});
        renderer->End();
        const Picture picture = renderer->Read(64, 64);
        EXPECT_EQ(picture.at(32, 2), expected[i][0]) << names[i];
        EXPECT_EQ(picture.at(32, 61), expected[i][1]) << names[i];
    }
    EXPECT_THAT(complaints, IsEmpty());
}

TEST_F(DrawingTests, MouseAndFirstFingerAreOnePointer) {
    using Kind = WindowEvent::Kind;
    window->TakeEvents();
    const auto push = [](std::uint32_t type, const std::function<void(SDL_Event&)>& fill) {
        SDL_Event event{};
        event.type = type;
        fill(event);
        SDL_PushEvent(&event);
    };
    const auto touch = [&](std::uint32_t type, SDL_FingerID finger, float x, float y) {
        // SDL gives fingers as parts of the window from 0 to 1, y downwards. Finger 7 at (.5, .25)
        // of 64 pixels becomes 32 and 64 - 16 = 48.
        push(type, [&](SDL_Event& event) { event.tfinger = {type, 0, 0, finger, x, y, 0, 0, 1, 0}; });
    };
    const auto key = [&](SDL_Keycode code, int modifiers) {
        push(SDL_KEYDOWN, [&](SDL_Event& event) {
            event.key.keysym = {SDL_SCANCODE_UNKNOWN, code, static_cast<Uint16>(modifiers), 0};
        });
    };
    const auto change = [&](int what) {
        push(SDL_WINDOWEVENT, [&](SDL_Event& event) { event.window.event = static_cast<Uint8>(what); });
    };

    push(SDL_MOUSEBUTTONDOWN,
         [](SDL_Event& event) { event.button.button = SDL_BUTTON_LEFT, event.button.x = 10, event.button.y = 4; });
    touch(SDL_FINGERDOWN, 7, .5f, .25f);
    // A second finger is ignored, both down and up, while the first is held.
    touch(SDL_FINGERDOWN, 8, .9f, .9f);
    touch(SDL_FINGERUP, 8, .9f, .9f);
    touch(SDL_FINGERUP, 7, .5f, .5f);
    key(SDLK_AC_BACK, 0);
    key(SDLK_a, KMOD_LCTRL);
    // Restoring a window that isn't minimised tells nothing, so with the second finger left out,
    // seven of the ten events come through.
    change(SDL_WINDOWEVENT_RESTORED);
    change(SDL_WINDOWEVENT_MINIMIZED);
    change(SDL_WINDOWEVENT_RESTORED);

    const std::vector<WindowEvent> events = window->TakeEvents();
    std::vector<Kind> kinds;
    for (const WindowEvent& event : events) kinds.push_back(event.kind);
    ASSERT_THAT(kinds, ElementsAre(Kind::PointerDown, Kind::PointerDown, Kind::PointerUp, Kind::KeyDown, Kind::KeyDown,
                                   Kind::Minimised, Kind::Minimised));
    EXPECT_EQ(events[0].position, Vector2(10, 60));
    EXPECT_EQ(events[1].position, Vector2(32, 48));
    EXPECT_EQ(events[2].position, Vector2(32, 32));
    EXPECT_EQ(events[3].key, Key::Escape);
    EXPECT_EQ(events[4].key, Key::SelectAll);
    EXPECT_TRUE(events[5].isOn && !events[6].isOn);
}
