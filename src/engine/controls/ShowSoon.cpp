#include "engine/controls/ShowSoon.h"

#include "engine/controls/Image.h"
#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "engine/pictures/SpriteSet.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/TexturePages.h"

namespace engine {

void showSoon(const Sprite& sprite) {
    if (TexturePage* page = texturePages().find(sprite.page)) page->isSoon = true;
}

void showSoon(const SpriteSet& look) {
    for (const Sprite& sprite : look.sprites) showSoon(sprite);
}

void showSoon(const SceneObject& tree) {
    for (const Image* image : tree.findAll<Image>())
        if (image->sprite) showSoon(*image->sprite);
    for (const Skeleton* figure : tree.findAll<Skeleton>())
        if (figure->look()) showSoon(*figure->look());
    for (const ParticleSystem* particles : tree.findAll<ParticleSystem>())
        if (particles->effect.sprite) showSoon(*particles->effect.sprite);
}

}  // namespace engine
