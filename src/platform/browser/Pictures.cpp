// The page's script keeps the picture files (see files.js). They are decoded beside the game and copied on the card.
#include "platform/Pictures.h"

#include <emscripten.h>

#include <map>
#include <string>

#include "engine/base/Text.h"
#include "engine/scene/TexturePages.h"

namespace platform::pictures {

const bool kAreDecodedHere = false;
const std::size_t kRoom = 32'000'000;

namespace {

// clang-format off
// Asks for the pictures of a page: a line a file, with its path and six numbers for each piece.
EM_JS(void, pageOrder, (int page, const char* lines), {
    const orders = Module.pageOrders ||= new Map();
    const files = UTF8ToString(lines).trimEnd().split('\n').map(line => {
        const words = line.split(' '), path = words[0], numbers = words.slice(1).map(Number);
        const file = {path, bitmap: null, isThere: false, pieces: []};
        for (let i = 0; i < numbers.length; i += 6) file.pieces.push(numbers.slice(i, i + 6));
        // A single one needs no more than itself.
        file.cut = file.pieces.length == 1 ? file.pieces[0].slice(0, 4) : [];
        return file;
    });
    const order = {files, there: 0, asked: 0};
    // Some at a time: decoded ones take a lot of memory until they lie on the card.
    order.ask = () => {
        for (; order.asked < files.length && order.asked < order.there + 12; ++order.asked) {
            const file = files[order.asked];
            Module.files.picture(file.path, ...file.cut)
                .then(bitmap => { if (orders.get(page) == order) file.bitmap = bitmap; else bitmap.close(); })
                .catch(error => { console.error(file.path, String(error)); file.isThere = true; ++order.there; });
        }
    };
    orders.set(page, order);
    order.ask();
});
EM_JS(void, pageForget, (int page), {
    const order = Module.pageOrders?.get(page);
    if (!order) return;
    for (const file of order.files) {
        file.bitmap?.close();
        GLctx.deleteTexture(file.whole || null);
    }
    Module.pageOrders.delete(page);
});
// Copies what has been decoded since the last time; the texture is bound.
EM_JS(float, pageLay, (int page, int name, int width, int height, int levels, bool isCovered), {
    const order = Module.pageOrders.get(page), gl = GLctx, texture = GL.textures[name], begin = performance.now();
    // Milliseconds of a frame. At first nothing moves, on a loading screen little, and where frames are slow for other
    // reasons this must not take a hundred of them.
    const least = !Module.isPlayable ? 100 : isCovered ? 15 : 4, pause = begin - (order.last || begin);
    const most = Math.max(least, Math.min(pause / 4, 30));
    // While something moves, all pages of a frame share that time.
    const frame = document.timeline.currentTime, isShared = least == 4 && Module.laid?.frame == frame;
    const laid = Module.laid = {frame, time: isShared ? Module.laid.time : 0};
    const hasTime = () => laid.time + performance.now() - begin < most;
    order.last = begin;
    if (!order.isBegun) gl.texStorage2D(gl.TEXTURE_2D, levels, gl.RGBA8, width, height);
    order.isBegun = true;
    // In strips: a browser makes new room for all that it copies at once, which takes longer than copying.
    const lay = (file, x, y) => {
        const {width, height} = file.bitmap, strip = Math.ceil(32768 / width);
        for (file.rows ||= 0; file.rows < height && hasTime(); file.rows += strip) {
            gl.pixelStorei(gl.UNPACK_SKIP_ROWS, file.rows);
            gl.texSubImage2D(gl.TEXTURE_2D, 0, x, y + file.rows, width, Math.min(strip, height - file.rows), gl.RGBA,
                             gl.UNSIGNED_BYTE, file.bitmap);
        }
        gl.pixelStorei(gl.UNPACK_SKIP_ROWS, 0);
        return file.rows >= height;
    };
    for (const file of order.files) {
        if (!file.bitmap || !hasTime()) continue;
        if (file.isLaid) {
            // Giving its memory back takes a moment too.
        } else if (file.cut.length) {
            if (!lay(file, file.pieces[0][4], file.pieces[0][5])) continue;
        } else {
            if (!file.whole) {
                gl.bindTexture(gl.TEXTURE_2D, file.whole = gl.createTexture());
                gl.texStorage2D(gl.TEXTURE_2D, 1, gl.RGBA8, file.bitmap.width, file.bitmap.height);
            }
            gl.bindTexture(gl.TEXTURE_2D, file.whole);
            const isLaid = lay(file, 0, 0);
            gl.bindTexture(gl.TEXTURE_2D, texture);
            if (!isLaid) continue;
            const before = gl.getParameter(gl.FRAMEBUFFER_BINDING), from = gl.createFramebuffer();
            gl.bindFramebuffer(gl.FRAMEBUFFER, from);
            gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, file.whole, 0);
            for (const [left, top, across, down, x, y] of file.pieces)
                gl.copyTexSubImage2D(gl.TEXTURE_2D, 0, x, y, left, top, across, down);
            gl.bindFramebuffer(gl.FRAMEBUFFER, before);
            gl.deleteFramebuffer(from);
            gl.deleteTexture(file.whole);
            file.whole = null;
        }
        file.isLaid = true;
        if (!hasTime()) break;
        file.bitmap.close();
        file.bitmap = null;
        file.isThere = true;
        ++order.there;
    }
    order.ask();
    laid.time += performance.now() - begin;
    if (order.there == order.files.length) {
        if (levels > 1) gl.generateMipmap(gl.TEXTURE_2D);
        Module.pageOrders.delete(page);
        return 1;
    }
    let part = order.there;
    for (const file of order.files) if (!file.isThere) part += 0.9 * Module.files.part(file.path);
    return part / order.files.length;
});
EM_JS(bool, pageIsOrdered, (int page), { return !!Module.pageOrders?.has(page); });
// clang-format on

}  // namespace

// There are no threads here, and nothing but small pages of the game's own making.
std::optional<Levels> read(const engine::TexturePage& page, int smallerCopies, bool) {
    return levelsOf(page, smallerCopies);
}

void begin(const engine::TexturePage&, int) {}  // the browser reads all that is ordered

float lay(const engine::TexturePage& page, unsigned texture, int smallerCopies) {
    if (!pageIsOrdered(page.number)) {
        std::map<std::string, std::string> lines;
        for (const engine::PagePiece& p : page.pieces)
            lines[p.file->path] +=
                engine::join(" ", p.left, " ", p.top, " ", p.width, " ", p.height, " ", p.x, " ", p.y);
        std::string all;
        for (const auto& [path, numbers] : lines) all += path + numbers + "\n";
        pageOrder(page.number, all.c_str());
    }
    int levels = 1;
    while (levels <= smallerCopies && std::max(page.width, page.height) >> levels) ++levels;
    return pageLay(page.number, static_cast<int>(texture), page.width, page.height, levels,
                   engine::texturePages().isCovered);
}

void forget(int page) { pageForget(page); }

}  // namespace platform::pictures
