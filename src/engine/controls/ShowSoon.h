#pragma once
// Says that a picture will be seen in a moment, so that it is fetched beside the game and no frame has to wait for it:
// before something large appears at once. It lies ready until it is seen.
namespace engine {

class SceneObject;
struct Sprite;
struct SpriteSet;

// True when it is there already.
bool showSoon(const SceneObject& tree);  // with all below it, also what is switched off
bool showSoon(const SpriteSet& look);
bool showSoon(const Sprite& sprite);

}  // namespace engine
