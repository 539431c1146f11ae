/*
 * Marks the texture pages behind a sprite, a set or a whole tree as needed soon, and tells whether
 * all of them are ready. The larger forms hand every sprite to the first one.
 */
#include "engine/controls/ShowSoon.h"

#include "engine/controls/Image.h"
#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "engine/pictures/SpriteSet.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/TexturePages.h"

namespace engine {

bool showSoon(const Sprite& sprite) {
    TexturePage* page = texturePages().find(sprite.page);
    // Without a known page there is nothing to wait for.
    if (!page) return true;
    page->isSoon = true;
    return page->changedFrom == page->changedTo;
}

bool showSoon(const SpriteSet& look) {
    bool isThere = true;
    // Not `&&`, which would stop at the first page that isn't ready and leave the rest unmarked.
    for (const Sprite& sprite : look.sprites) isThere &= showSoon(sprite);
    return isThere;
}

bool showSoon(const SceneObject& tree) {
    bool isThere = true;
    for (const Image* image : tree.findAll<Image>())
        if (image->sprite) isThere &= showSoon(*image->sprite);
    for (const Skeleton* figure : tree.findAll<Skeleton>())
        if (figure->look()) isThere &= showSoon(*figure->look());
    for (const ParticleSystem* particles : tree.findAll<ParticleSystem>())
        if (particles->effect.sprite) isThere &= showSoon(*particles->effect.sprite);
    return isThere;
}

}  // namespace engine
