#include "platform/Renderer.h"

#include "platform/Gl.h"

#include <cstddef>

#include "engine/base/Log.h"
#include "engine/scene/TexturePages.h"
#include "platform/Pictures.h"

namespace platform {

namespace {
const char* const kVertexShader = R"(
uniform vec4 view;  // scale and offset from logical pixels
in vec2 place;
in vec2 uv;
in vec4 tint;
in vec4 fill;
in uint page;
in uint isLayered;
in uint height;
out vec2 at;
out vec4 light;
out vec4 flash;
flat out uint from;
flat out uint cuts;
void main() {
    at = uv;
    light = tint;
    flash = fill;
    from = page;
    cuts = isLayered;
    gl_Position = vec4(place * view.xy + view.zw, 1.0 - float(height) / 32768.0, 1.0);
}
)";

const char* const kFragmentShader = R"(
uniform sampler2D pages[8];
in vec2 at;
in vec4 light;
in vec4 flash;
flat in uint from;
flat in uint cuts;
out vec4 color;
void main() {
    vec4 c;
#ifdef MANY_PAGES
    switch (from) {
        case 0u: c = texture(pages[0], at); break;
        case 1u: c = texture(pages[1], at); break;
        case 2u: c = texture(pages[2], at); break;
        case 3u: c = texture(pages[3], at); break;
        case 4u: c = texture(pages[4], at); break;
        case 5u: c = texture(pages[5], at); break;
        case 6u: c = texture(pages[6], at); break;
        default: c = texture(pages[7], at); break;
    }
#else
    c = texture(pages[0], at);
#endif
    if (cuts != 0u && c.a < 0.5) discard;  // it would hide what follows
    c *= light;
    // Up to half its weight a strong colour lights the picture up and a dark one shades it. Beyond, the picture takes the
    // colour on. Both go by brightness, so that a drawing keeps its lines; whole, it leaves nothing but the shape.
    float bright = dot(c.rgb, vec3(0.3, 0.55, 0.15));
    float strength = max(flash.r, max(flash.g, flash.b));
    vec3 light = (0.6 * flash.rgb + 0.8 * strength - 0.55) * bright * min(flash.a * 2.0, 1.0);
    vec3 over = flash.rgb * (flash.a < 1.0 ? min(bright * 2.0, c.a) : c.a);
    vec3 lit = clamp(c.rgb + light, vec3(0.0), max(c.rgb, vec3(c.a)));
    color = vec4(mix(lit, over, max(flash.a * 2.0 - 1.0, 0.0)), c.a);
}
)";

constexpr int kPages = engine::DrawList::Batch::kPages;
static_assert(kPages == 8, "the shader reads eight pages");

GLuint compile(GLenum kind, const char* source, bool manyPages) {
    const char* version =
        isDesktopGl() ? "#version 330 core\n" : "#version 300 es\nprecision highp float;\nprecision highp int;\n";
    const char* parts[] = {version, manyPages ? "#define MANY_PAGES\n" : "", source};
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 3, parts, nullptr);
    glCompileShader(shader);
    return shader;
}

void explain(GLuint shader) {
    char reason[1000] = "";
    glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
    if (*reason) engine::log::error("shader: ", static_cast<const char*>(reason));
}

void attribute(GLuint number, GLint count, GLenum type, std::size_t offset) {
    glEnableVertexAttribArray(number);
    auto* at = reinterpret_cast<const void*>(offset);
    GLsizei size = sizeof(engine::Vertex);
    if (count == 1)  // a number
        glVertexAttribIPointer(number, count, type, size, at);
    else
        glVertexAttribPointer(number, count, type, type == GL_UNSIGNED_BYTE, size, at);
}
}  // namespace

bool Renderer::start() {
    if (glVersion() < (isDesktopGl() ? 33 : 30)) {
        engine::log::error("this graphics card is too old: OpenGL 3.3 or OpenGL ES 3.0 is needed");
        return false;
    }
    std::string_view card = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    for (const char* byProcessor : {"llvmpipe", "softpipe", "SwiftShader"})
        if (card.find(byProcessor) != card.npos) readsManyPages_ = false;
    if (!program().name) {
        engine::log::error("the graphics card refuses our shaders");
        return false;
    }

    engine::texturePages().arrived = 0;
    engine::texturePages().comeLater = !pictures::kAreDecodedHere;
    // What an earlier context took of the pages went with it.
    for (int i = 0; i < engine::texturePages().end(); ++i)
        if (auto* page = engine::texturePages().find(static_cast<engine::PageId>(i)))
            page->markChanged(0, page->height);

    glGenVertexArrays(1, &layout_);
    glBindVertexArray(layout_);
    glGenBuffers(1, &vertices_);
    glGenBuffers(1, &indices_);
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
    attribute(0, 2, GL_FLOAT, offsetof(engine::Vertex, x));
    attribute(1, 2, GL_FLOAT, offsetof(engine::Vertex, u));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(engine::Vertex, tint));
    attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(engine::Vertex, fill));
    attribute(4, 1, GL_UNSIGNED_BYTE, offsetof(engine::Vertex, page));
    attribute(5, 1, GL_UNSIGNED_BYTE, offsetof(engine::Vertex, isLayered));
    attribute(6, 1, GL_UNSIGNED_SHORT, offsetof(engine::Vertex, height));
    return true;
}

const Renderer::Program& Renderer::program() {
    Program& wanted = readsManyPages_ ? many_ : single_;
    if (!wanted.name) wanted = link(readsManyPages_);
    return wanted;
}

// Asks only once how it went: each answer waits for the card.
Renderer::Program Renderer::link(bool manyPages) {
    GLuint vertex = compile(GL_VERTEX_SHADER, kVertexShader, manyPages);
    GLuint fragment = compile(GL_FRAGMENT_SHADER, kFragmentShader, manyPages);
    GLuint name = glCreateProgram();
    glAttachShader(name, vertex);
    glAttachShader(name, fragment);
    const char* const attributes[] = {"place", "uv", "tint", "fill", "page", "isLayered", "height"};
    for (GLuint i = 0; i < std::size(attributes); ++i) glBindAttribLocation(name, i, attributes[i]);
    glLinkProgram(name);
    GLint fine = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &fine);
    for (GLuint shader : {vertex, fragment}) {
        if (!fine) explain(shader);
        glDeleteShader(shader);
    }
    if (!fine) return {};
    glUseProgram(name);
    GLint units[kPages];
    for (int i = 0; i < kPages; ++i) units[i] = i;
    glUniform1iv(glGetUniformLocation(name, "pages"), kPages, units);
    return {name, glGetUniformLocation(name, "view")};
}

Renderer::~Renderer() {
    if (!layout_) return;
    awaitLastFrame();
    for (Texture& texture : textures_) forget(texture);
    glDeleteBuffers(1, &vertices_);
    glDeleteBuffers(1, &indices_);
    glDeleteVertexArrays(1, &layout_);
    glDeleteProgram(many_.name);
    glDeleteProgram(single_.name);
}

void Renderer::forget(Texture& texture) {
    if (!texture.name) return;
    pictures::forget(texture.page);
    glDeleteTextures(1, &texture.name);
    texture.name = 0;
}

namespace {
constexpr int kSmaller = 2;  // copies: in still smaller ones neighbours on the page would run into each other

// Whether any of the page is painted, and not only hidden by the cover.
bool isSeen(const engine::DrawList& list, engine::PageId page) {
    const std::size_t covered = engine::texturePages().coveredVertices;
    for (const engine::DrawList::Batch& batch : list.batches())
        for (std::size_t i = std::max<std::size_t>(batch.firstVertex, covered);
             i < batch.firstVertex + batch.vertexCount; i += 4)
            if (batch.pages[list.vertices()[i].page] == page) return true;
    return false;
}
}  // namespace

// Only pages that are shown are taken, or will be soon.
bool Renderer::takePages(const engine::DrawList& list) {
    constexpr int kLongestHold = 25;  // frames
    engine::TexturePages& pages = engine::texturePages();
    textures_.resize(std::max(textures_.size(), static_cast<std::size_t>(pages.end())));
    ++frame_;
    glActiveTexture(GL_TEXTURE0);
    float shown = 0, there = 0;
    const bool isCovered = pages.isCovered && !isPicture_;
    bool isWhole = true;  // all that is seen
    std::vector<engine::PageId> changed;
    for (const engine::DrawList::Batch& batch : list.batches())
        for (std::uint32_t i = 0; i < batch.pageCount; ++i) {
            Texture& texture = textures_[batch.pages[i]];
            if (std::exchange(texture.drawn, frame_) == frame_) continue;
            engine::TexturePage* page = pages.find(batch.pages[i]);
            ++shown;
            if (page) page->isSoon = false;
            if (page && page->changedFrom != page->changedTo)
                changed.push_back(batch.pages[i]);
            else
                ++there;
        }
    for (std::size_t i = 0; i < changed.size(); ++i) {
        // The next ones are read while this one goes to the card.
        for (std::size_t next = i; next < changed.size(); ++next)
            if (const auto& page = *pages.find(changed[next]); !page.pieces.empty()) pictures::begin(page, kSmaller);
        const bool canWait = isCovered && !isSeen(list, changed[i]);
        const float part = take(*pages.find(changed[i]), textures_[changed[i]], canWait);
        isWhole &= canWait || part == 1;
        there += part;
    }
    for (std::size_t i = 0; i < textures_.size() && !isPicture_; ++i) {
        engine::TexturePage* page = pages.find(static_cast<engine::PageId>(i));
        if (!page || !page->isSoon) continue;
        textures_[i].drawn = frame_;
        const float part = page->changedFrom != page->changedTo ? take(*page, textures_[i], true) : 1;
        if (isCovered) ++shown, there += part;
    }
    makeRoom();
    pages.arrived = there < shown ? there / shown : 1;
    held_ = isWhole ? 0 : held_ + 1;
    return held_ == 0 || held_ > kLongestHold;
}

// Released pages leave the card at once; of those that can be made again, the one that was not shown for longest goes
// when there are too many.
void Renderer::makeRoom() {
    constexpr std::uint64_t kIdle = 25;  // frames
    engine::TexturePages& pages = engine::texturePages();
    std::size_t pixels = 0, oldest = 0;
    for (std::size_t i = 0; i < textures_.size(); ++i) {
        Texture& texture = textures_[i];
        const engine::TexturePage* page = pages.find(static_cast<engine::PageId>(i));
        if (!page) forget(texture);
        if (!texture.name || page->pieces.empty()) continue;
        pixels += static_cast<std::size_t>(texture.width) * static_cast<std::size_t>(texture.height);
        if (!oldest || texture.drawn < textures_[oldest].drawn) oldest = i;
    }
    if (pixels <= pictures::kRoom || frame_ - textures_[oldest].drawn < kIdle) return;
    engine::TexturePage& page = *pages.find(static_cast<engine::PageId>(oldest));
    page.markChanged(0, page.height);
    forget(textures_[oldest]);
}

namespace {
// Half as wide and high, each pixel the mean of four.
engine::Pixels halved(const engine::Pixels& pixels, int width, int height) {
    engine::Pixels small;
    small.reserve(pixels.size() / 4);
    for (int y = 0; y + 1 < height; y += 2) {
        const std::uint32_t* row = &pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(width)];
        for (int x = 0; x + 1 < width; x += 2) {
            std::uint32_t even = 0x00020002, odd = 0x00020002;  // two colours a word, rounded
            for (std::uint32_t pixel : {row[x], row[x + 1], row[x + width], row[x + width + 1]}) {
                even += pixel & 0x00ff00ff;
                odd += pixel >> 8 & 0x00ff00ff;
            }
            small.push_back((even >> 2 & 0x00ff00ff) | (odd << 6 & 0xff00ff00));
        }
    }
    return small;
}
}  // namespace

// Made here: a driver that draws on the processor would keep every texture that it has made smaller itself.
pictures::Levels pictures::levelsOf(engine::TexturePage page, int smallerCopies) {
    Levels levels{std::move(page), {}};
    int width = levels.page.width, height = levels.page.height;
    for (int i = 0; i < smallerCopies; ++i) {
        engine::Pixels small = halved(i == 0 ? levels.page.pixels() : levels.smaller.back(), width, height);
        width = std::max(1, width / 2), height = std::max(1, height / 2);
        small.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
        levels.smaller.push_back(std::move(small));
    }
    return levels;
}

float Renderer::take(engine::TexturePage& page, Texture& texture, bool canWait) {
    // The smaller copies of another page would stay with the name.
    if (texture.page != page.number) forget(texture);
    const bool isNew = !texture.name;
    if (isNew) {
        texture = {0, page.width, page.height, page.number, texture.drawn};
        glGenTextures(1, &texture.name);
    }
    glBindTexture(GL_TEXTURE_2D, texture.name);
    if (isNew) {
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, page.smooth ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, page.smooth ? kSmaller : 0);
    }
    float there = 1;
    if (pictures::kAreDecodedHere || page.pieces.empty())
        there = takePixels(page, isNew, canWait) ? 1 : 0;
    else
        there = pictures::lay(page, texture.name, kSmaller);
    if (there == 1) page.changedFrom = page.changedTo = 0;
    return there;
}

bool Renderer::takePixels(engine::TexturePage& page, bool isNew, bool canWait) {
    auto upload = [](int level, int width, int height, const std::uint32_t* pixels) {
        glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    };
    if (page.smooth) {
        const std::optional<pictures::Levels> levels = pictures::read(page, kSmaller, canWait);
        if (!levels) return false;
        int level = 0, width = page.width, height = page.height;
        upload(level, width, height, levels->page.row(0));
        for (const engine::Pixels& small : levels->smaller) {
            width = std::max(1, width / 2), height = std::max(1, height / 2);
            upload(++level, width, height, small.data());
        }
    } else {
        if (isNew) upload(0, page.width, page.height, nullptr);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, page.changedFrom, page.width, page.changedTo - page.changedFrom, GL_RGBA,
                        GL_UNSIGNED_BYTE, page.row(page.changedFrom));
    }
    page.letGo();
    return true;
}

void Renderer::reserveQuads(std::size_t count) {
    if (count <= quads_) return;
    quads_ = std::max(count, quads_ * 2 + 1024);
    std::vector<std::uint32_t> numbers;
    numbers.reserve(quads_ * 6);
    for (std::uint32_t q = 0; q < quads_; ++q)
        for (std::uint32_t corner : {0, 1, 2, 0, 2, 3}) numbers.push_back(q * 4 + corner);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(numbers.size() * sizeof numbers[0]), numbers.data(),
                 GL_STATIC_DRAW);
}

void Renderer::bindPage(unsigned unit, engine::PageId page) {
    const GLuint name = page < textures_.size() ? textures_[page].name : 0;
    if (std::exchange(bound_[unit], name) == name) return;
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, name);
}

void Renderer::drawQuads(std::size_t first, std::size_t count) {
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count * 6), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(first * 6 * sizeof(std::uint32_t)));
}

namespace {
// Pixels that are painted in place of the window's while it lives.
class Surface {
public:
    Surface(int width, int height) {
        glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before_);
        glGenFramebuffers(1, &target_);
        glBindFramebuffer(GL_FRAMEBUFFER, target_);
        glGenRenderbuffers(1, &pixels_);
        glBindRenderbuffer(GL_RENDERBUFFER, pixels_);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, pixels_);
        glGenRenderbuffers(1, &layers_);
        glBindRenderbuffer(GL_RENDERBUFFER, layers_);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT16, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, layers_);
    }
    ~Surface() {
        glBindFramebuffer(GL_FRAMEBUFFER, before());
        glDeleteRenderbuffers(1, &pixels_);
        glDeleteRenderbuffers(1, &layers_);
        glDeleteFramebuffers(1, &target_);
    }
    Surface(const Surface&) = delete;
    Surface& operator=(const Surface&) = delete;
    GLuint before() const { return static_cast<GLuint>(before_); }

private:
    GLuint target_ = 0, pixels_ = 0, layers_ = 0;
    GLint before_ = 0;
};
}  // namespace

// Nobody gains by frames that wait to be drawn: where the processor draws, each holds many megabytes.
void Renderer::awaitLastFrame() {
    if (!lastFrame_) return;
    auto* fence = static_cast<GLsync>(std::exchange(lastFrame_, nullptr));
    glClientWaitSync(fence, GL_SYNC_FLUSH_COMMANDS_BIT, kLongestWait);
    glDeleteSync(fence);
}

void Renderer::draw(const engine::DrawList& list, int width, int height, float part) {
    awaitLastFrame();
    if (!takePages(list)) return;
    if (part < 1)
        paintStretched(list, width, height, part);
    else
        paint(list, width, height);
    if (kLongestWait > 0) lastFrame_ = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}

void Renderer::paint(const engine::DrawList& list, int width, int height) {
    const engine::Rect seen = list.visible();
    const engine::Vec2 scale{static_cast<float>(width) / seen.size().x, static_cast<float>(height) / seen.size().y};
    glViewport(0, 0, width, height);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

    glUseProgram(program().name);
    glBindVertexArray(layout_);
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    reserveQuads(list.vertices().size() / 4);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.vertices().size() * sizeof(engine::Vertex)),
                 list.vertices().data(), GL_STREAM_DRAW);
    engine::Vec2 size = seen.size();
    glUniform4f(program().view, 2 / size.x, 2 / size.y, -1 - 2 * seen.min.x / size.x, -1 - 2 * seen.min.y / size.y);

    bound_.fill(~0u);
    for (const engine::DrawList::Batch& batch : list.batches()) {
        engine::Vec2 low = (batch.clip.min - seen.min) * scale, high = (batch.clip.max - seen.min) * scale;
        int left = engine::roundToInt(low.x), bottom = engine::roundToInt(low.y);
        glScissor(left, bottom, engine::roundToInt(high.x) - left, engine::roundToInt(high.y) - bottom);
        const std::size_t end = (batch.firstVertex + batch.vertexCount) / 4;
        std::size_t first = std::max<std::size_t>(batch.firstVertex, engine::texturePages().coveredVertices) / 4;
        if (first >= end) continue;
        if (readsManyPages_) {
            for (std::uint32_t i = 0; i < batch.pageCount; ++i) bindPage(i, batch.pages[i]);
            drawQuads(first, end - first);
            continue;
        }
        for (std::size_t next = first; first < end; first = next) {
            std::uint32_t page = list.vertices()[first * 4].page;
            while (next < end && list.vertices()[next * 4].page == page) ++next;
            bindPage(0, batch.pages[page]);
            drawQuads(first, next - first);
        }
    }
}

void Renderer::paintStretched(const engine::DrawList& list, int width, int height, float part) {
    const int fewerX = std::max(1, engine::roundToInt(static_cast<float>(width) * part));
    const int fewerY = std::max(1, engine::roundToInt(static_cast<float>(height) * part));
    const Surface surface(fewerX, fewerY);
    paint(list, fewerX, fewerY);
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, surface.before());
    glBlitFramebuffer(0, 0, fewerX, fewerY, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

std::vector<std::uint32_t> Renderer::picture(const engine::DrawList& list, int width, int height, float part) {
    auto line = static_cast<std::size_t>(width);
    std::vector<std::uint32_t> pixels(line * static_cast<std::size_t>(height));
    {
        const Surface surface(width, height);
        isPicture_ = true;
        draw(list, width, height, part);
        isPicture_ = false;
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    }
    for (std::size_t low = 0, high = static_cast<std::size_t>(height) - 1; low < high; ++low, --high)
        std::swap_ranges(&pixels[low * line], &pixels[low * line] + line, &pixels[high * line]);
    return pixels;
}

}  // namespace platform
