// The game.
#include "app/Game.h"
#include "platform/Application.h"

int main(int argc, char** argv) {
    platform::Application app("Brakmoor", argc, argv);
    return app.run(startGame);
}
