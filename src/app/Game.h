#pragma once
// The road from a new world to a game that can be played.

namespace engine {
class World;
}

// The objects that outlive every scene, with the player's profile; then the first scene.
void startGame(engine::World& world);
