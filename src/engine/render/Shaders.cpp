/*
 * Builds the graphics programs by name from one vertex shader, which they share, and a fragment
 * shader looked up in a table. A table entry is joined to the end of FragmentStart, so it can use
 * Picture(), place, local and color without declaring them and has to add only its own uniforms
 * and main. BuildShader compiles both parts, attaches them and links. It needs a current graphics
 * context, and the program that it returns belongs to the caller.
 */
#include "engine/render/Shaders.h"

#include <GLES3/gl3.h>

#include <map>
#include <stdexcept>

namespace engine {

// The version has to be the very first line, so the text begins right after the bracket. Attribute
// locations 0 to 3 are fixed here, and the buffers must be described in the same order. Positions
// in pixels become -1 to 1: in a target of 200 x 100, the corner (50, 50) lands at (-.5, 0).
constexpr const char* VertexShader = R"(#version 300 es
layout(location = 0) in vec2 position;
layout(location = 1) in vec4 texturePlace;
layout(location = 2) in vec2 localPlace;
layout(location = 3) in vec4 cornerColor;
uniform vec2 size;
out vec4 place;
out vec2 local;
out vec4 color;
void main() {
    place = texturePlace;
    local = localPlace;
    color = cornerColor;
    gl_Position = vec4(position / size * 2. - 1., 0, 1);
})";

// In place, xy is the point on the page, z the layer and w the level of detail. The level is given
// outright, so the graphics processor doesn't choose one itself.
constexpr const char* FragmentStart = R"(#version 300 es
precision highp float;
precision highp sampler2DArray;
uniform sampler2DArray page;
in vec4 place;
in vec2 local;
in vec4 color;
out vec4 result;
vec4 Picture() { return textureLod(page, place.xyz, place.w); }
)";

// Colours come multiplied by alpha. That is why "hsv" divides by alpha before it works and
// multiplies again at the end, and "glow" caps its sum at alpha. "outline" measures the angle
// clockwise from the top, so a _Cutoff.x of .25 hides the upper right quarter. "blur" takes 49
// samples and reads a coarser level the wider they stand apart: a _blur.x of 6.4 gives a gap of 4
// texels and level 2. Dividing by the sum of the weights keeps the brightness.
static const std::map<std::string, std::string> FragmentShaders{
    {"", "void main() { result = Picture() * color; }"},
    {"grey", R"(
void main() {
    result = Picture() * color;
    result.rgb = vec3(dot(result.rgb, vec3(.3, .59, .11)));
})"},
    {"outline", R"(
uniform vec4 _Cutoff;
void main() {
    vec2 way = local - .5;
    float share = fract(atan(way.x, way.y) / 6.2831853 + 1.);
    result = Picture() * color * step(_Cutoff.x, share);
})"},
    {"reel", R"(
uniform sampler2DArray _SecondTex;
uniform vec4 _yOffset, _blur, first, second;
uniform vec2 layers;
vec4 Strip(float y) {
    if (y < 1.) return texture(page, vec3(first.xy + vec2(local.x, 1. - y) * first.zw, layers.x));
    return texture(_SecondTex, vec3(second.xy + vec2(local.x, 2. - y) * second.zw, layers.y));
}
void main() {
    vec4 sum = vec4(0);
    for (int i = -3; i <= 3; ++i) sum += Strip(clamp(local.y + _yOffset.x + float(i) * _blur.x / 3., 0., 1.999));
    result = sum / 7. * color;
})"},
    {"hsv", R"(
uniform vec4 _HSVAAdjust, _Hue;
void main() {
    vec4 picture = Picture();
    vec3 c = picture.rgb / max(picture.a, .001);
    float high = max(c.r, max(c.g, c.b)), range = high - min(c.r, min(c.g, c.b));
    float hue = range < .001 ? 0. : high == c.r ? (c.g - c.b) / range : high == c.g ? 2. + (c.b - c.r) / range : 4. + (c.r - c.g) / range;
    hue = fract(hue / 6. + 1. + _HSVAAdjust.x + _Hue.x);
    float saturation = clamp((high > 0. ? range / high : 0.) + _HSVAAdjust.y, 0., 1.);
    float value = max(high + _HSVAAdjust.z, 0.);
    vec3 pure = clamp(abs(fract(hue + vec3(1., 2. / 3., 1. / 3.)) * 6. - 3.) - 1., 0., 1.);
    float alpha = picture.a * clamp(1. + _HSVAAdjust.w, 0., 1.);
    result = vec4(min(value * mix(vec3(1), pure, saturation), 1.) * alpha, alpha) * color;
})"},
    {"glow", R"(
uniform vec4 _GlowPower, _GlowSpread, _GlowFalloff;
void main() {
    vec4 picture = Picture();
    float rim = length(local - .5) * 2.;
    float glow = _GlowPower.x * clamp(_GlowSpread.x / 100., 0., 1.) * clamp(1. - _GlowFalloff.x * rim, 0., 1.);
    result = vec4(min(picture.rgb + picture.a * glow * vec3(1., .82, .48), picture.a), picture.a) * color;
})"},
    {"blur", R"(
uniform vec4 _blur;
void main() {
    float gap = max(_blur.x / 1.6, 1.);
    vec2 way = gap / vec2(textureSize(page, 0).xy);
    vec4 sum = vec4(0);
    float weights = 0.;
    for (int x = -3; x <= 3; ++x) {
        for (int y = -3; y <= 3; ++y) {
            float weight = exp(-float(x * x + y * y) / 5.);
            sum += weight * textureLod(page, vec3(place.xy + vec2(x, y) * way, place.z), log2(gap));
            weights += weight;
        }
    }
    result = sum / weights * color;
})"},
};

static unsigned Compile(unsigned type, const std::string& text) {
    const unsigned shader = glCreateShader(type);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (!isGood) {
        char reason[1000] = "";
        glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
        // The log is cut to fit the buffer and still ends with a zero, so it can be joined as
        // text.
        throw std::runtime_error(std::string("A shader can't be used: ") + reason);
    }
    return shader;
}

unsigned BuildShader(const std::string& name) {
    const unsigned id = glCreateProgram();
    // Both parts are compiled before the first is attached. A name that isn't in the table throws
    // std::out_of_range.
    for (const unsigned part : {Compile(GL_VERTEX_SHADER, VertexShader),
                                Compile(GL_FRAGMENT_SHADER, FragmentStart + FragmentShaders.at(name))}) {
        glAttachShader(id, part);
        // An attached shader is only marked by this and goes when the program does.
        glDeleteShader(part);
    }
    glLinkProgram(id);
    return id;
}

}  // namespace engine
