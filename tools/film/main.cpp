// Plays a battle or a visit to the menu after a script on standard input and saves pictures of it, single ones and
// series:
//
//   film --pictures build/film --map ICE <<END
//   until fight
//   spawn home GIANT -1 0
//   run 2
//   series giant 0.1 12 400 200 300 300
//   END
//
// `film --help` lists the words. Places on the screen are the picture's pixels from the upper left corner, those on the
// field world units. Series become one picture, frame beside frame.
#include <cstdio>
#include <filesystem>
#include <functional>
#include <iostream>
#include <map>
#include <sstream>

#include "app/Game.h"
#include "battle/model/BattleSide.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "engine/controls/Input.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"
#include "names/UnitClass.h"
#include "platform/Options.h"
#include "platform/desktop/Png.h"
#include "platform/desktop/Window.h"
#include "profile/Decks.h"
#include "tools/brakmoor/Crowd.h"
#include "tools/film/Crowding.h"
#include "tools/film/Mix.h"
#include "tools/film/Veteran.h"

using namespace engine;

namespace {

const char* const kWords =
    "  until fight|wall|end                     runs until the fight begins, a wall has fallen, the battle is over\n"
    "  run SECONDS\n"
    "  spawn home|enemy CLASS X Y [LEVEL]       a team on the field, as if a card had been played there\n"
    "  sticker SET NAME                         the other player sends it\n"
    "  touch X Y / move X Y SECONDS / release   one finger, in pixels from the upper left corner\n"
    "  press CONTROL                            by its id\n"
    "  drag CONTROL X Y                         holds it there until release\n"
    "  shot NAME [X Y WIDTH HEIGHT]             a picture, or that part of it\n"
    "  series NAME SECONDS COUNT [X Y WIDTH HEIGHT]\n"
    "  hidden SECONDS COUNT                     tells how many figures are hidden for more than half, of all it sees\n"
    "  sounds SECONDS                           tells what is heard, how often and how loud\n";

struct Part {
    int x = 0, y = 0, width = 0, height = 0;
};

class Film {
public:
    Film(World& world, platform::Window& window, const platform::Options& options, std::string folder)
        : world_(world), window_(window), options_(options), folder_(std::move(folder)) {}

    // False with a line on the error output where it makes no sense.
    bool play(const std::string& line) {
        using Handler = void (Film::*)(std::istream&);
        static const std::map<std::string, Handler> words{
            {"until", &Film::until},  {"run", &Film::run},   {"spawn", &Film::spawn},     {"sticker", &Film::sticker},
            {"touch", &Film::touch},  {"move", &Film::move}, {"release", &Film::release}, {"press", &Film::press},
            {"drag", &Film::drag},    {"shot", &Film::shot}, {"series", &Film::series},   {"hidden", &Film::hidden},
            {"sounds", &Film::sounds}};
        std::istringstream in(line);
        std::string word;
        if (!(in >> word) || word[0] == '#') return true;
        const auto found = words.find(word);
        if (found != words.end()) (this->*found->second)(in);
        if (found != words.end() && !in.fail()) return true;
        std::fprintf(stderr, "I don't understand \"%s\"\n", line.c_str());
        return false;
    }

private:
    static GameManagerController* battle() { return GameManagerController::Instance; }

    void until(std::istream& in) {
        constexpr float kPatience = 600;  // seconds
        const std::map<std::string, std::function<bool()>> moments{
            {"fight", [] { return battle() && battle()->Pace.BattleTimeManager.Running; }},
            {"wall",
             [] {
                 return battle() && battle()->Pace.hasBegun() &&
                        battle()->Sides.home()->Scores + battle()->Sides.enemy()->Scores > 0;
             }},
            {"end", [] { return battle() && battle()->IsCompleteBattle; }}};
        std::string moment;
        in >> moment;
        const auto found = moments.find(moment);
        if (found == moments.end()) return in.setstate(std::ios::failbit);
        for (float waited = 0; !found->second() && waited < kPatience; waited += kStep) world_.step();
    }
    void run(std::istream& in) {
        float seconds = 0;
        if (in >> seconds) world_.run(seconds);
    }

    void spawn(std::istream& in) {
        std::string side, name;
        float x = 0, y = 0;
        int level = 1;
        in >> side >> name >> x >> y;
        const auto kind = enumFromText<SOLDIER_CLASS>(name);
        if (!in || !battle() || !kind) return in.setstate(std::ios::failbit);
        if (!(in >> level)) in.clear();
        const UnitClass& unit = unitClass(*kind);
        const BattleSide& owner = side == "home" ? *battle()->Sides.home() : *battle()->Sides.enemy();
        battle()->NetworkServer_GC->ExecuteOnHost(SpawnArmy{owner.ClientID, 0, unit.Race, unit.Class, level, {x, y}});
    }

    void sticker(std::istream& in) {
        std::string set, name;
        in >> set >> name;
        const auto id = enumFromText<STICKER_SET>(set);
        if (!in || !battle() || !id) return in.setstate(std::ios::failbit);
        battle()->OnPlayerRecieveSticker({*id, name});
    }

    // ---- touch ----

    Vec2 readPlace(std::istream& in) const {
        Vec2 place;
        in >> place.x >> place.y;
        return screen().at(place.x / static_cast<float>(options_.width), place.y / static_cast<float>(options_.height));
    }
    void touchAt(Vec2 place) {
        finger_ = place;
        world_.system<Input>().press(0, finger_);
        world_.step();
    }
    void moveTo(Vec2 to, float seconds) {
        const Vec2 from = finger_;
        const int steps = std::max(1, roundToInt(seconds / kStep));
        for (int i = 1; i <= steps; ++i) {
            finger_ = lerp(from, to, static_cast<float>(i) / static_cast<float>(steps));
            world_.system<Input>().move(0, finger_);
            world_.step();
        }
    }
    void lift() {
        world_.system<Input>().release(0, finger_);
        world_.step();
    }
    bool touchControl(std::istream& in) {
        std::string name;
        in >> name;
        const SceneObject* control = world_.find(name);
        if (!control || !control->rectangle()) return in.setstate(std::ios::failbit), false;
        touchAt(control->rectangle()->worldBounds().center());
        return true;
    }

    void touch(std::istream& in) { touchAt(readPlace(in)); }
    void move(std::istream& in) {
        const Vec2 to = readPlace(in);
        float seconds = 0;
        if (in >> seconds) moveTo(to, seconds);
    }
    void release(std::istream&) { lift(); }
    void press(std::istream& in) {
        if (touchControl(in)) lift();
    }
    void drag(std::istream& in) {
        constexpr float kSeconds = 0.3f;
        if (touchControl(in)) moveTo(readPlace(in), kSeconds);
    }

    // ---- pictures ----

    Part readPart(std::istream& in) const {
        Part part;
        if (!(in >> part.x >> part.y >> part.width >> part.height)) {
            in.clear();
            return {0, 0, options_.width, options_.height};
        }
        part.x = std::clamp(part.x, 0, options_.width - 1);
        part.y = std::clamp(part.y, 0, options_.height - 1);
        part.width = std::clamp(part.width, 1, options_.width - part.x);
        part.height = std::clamp(part.height, 1, options_.height - part.y);
        return part;
    }
    void shot(std::istream& in) { save(in, 0, 1); }
    void series(std::istream& in) { save(in, 0, 0); }

    void save(std::istream& in, float every, int count) {
        constexpr int kWidest = 2000, kGap = 4;  // pixels
        std::string name;
        in >> name;
        if (count == 0) in >> every >> count;
        if (!in || count < 1) return in.setstate(std::ios::failbit);
        const Part part = readPart(in);
        const int columns = std::clamp(kWidest / part.width, 1, count), rows = (count + columns - 1) / columns;
        const int width = columns * (part.width + kGap) - kGap, height = rows * (part.height + kGap) - kGap;
        std::vector<std::uint32_t> sheet(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
        for (int i = 0; i < count; ++i) {
            if (i > 0) world_.run(every);
            paintWorld(world_, list_);
            const auto pixels = window_.renderer().picture(list_, options_.width, options_.height);
            const int left = i % columns * (part.width + kGap), top = i / columns * (part.height + kGap);
            for (int y = 0; y < part.height; ++y)
                std::copy_n(pixels.begin() + (part.y + y) * options_.width + part.x, part.width,
                            sheet.begin() + (top + y) * width + left);
        }
        const std::string file = join(folder_, "/", name, ".png");
        if (!platform::writePng(file, sheet, width, height)) std::fprintf(stderr, "cannot write %s\n", file.c_str());
    }

    void hidden(std::istream& in) {
        float every = 0;
        int count = 0;
        if (!(in >> every >> count) || !battle()) return in.setstate(std::ios::failbit);
        Crowding crowding;
        for (int i = 0; i < count; ++i) {
            if (i > 0) world_.run(every);
            crowding.count(window_.renderer(), options_.width, options_.height);
        }
        std::printf("%d of %d figures are hidden for more than half: %.0f %%\n", crowding.hidden, crowding.figures,
                    100.0 * crowding.hidden / std::max(crowding.figures, 1));
    }

    void sounds(std::istream& in) {
        float seconds = 0;
        if (!(in >> seconds)) return;
        Mix mix;
        for (float time = 0; time < seconds; time += kStep) {
            world_.step();
            mix.listen(world_);
        }
        mix.print();
    }

    World& world_;
    platform::Window& window_;
    const platform::Options& options_;
    const std::string folder_;
    DrawList list_;
    Vec2 finger_;
};

}  // namespace

int main(int argc, char** argv) {
    platform::Options options;
    std::string folder, land, scene{SCENE_NAME::GAMEPLAY}, player;
    int crowd = 0;
    CommandLine line(
        join("film: saves series of pictures after a script that it reads from its input, a line each:\n\n", kWords),
        options.ofWorld(
            {{"--pictures", "FOLDER", "where they are saved", folder},
             {"--map", "NAME", "the land: HOLLY, ICE, SMUG or VOLCANO", land},
             {"--crowd", "N", "so many units fight from the start", crowd},
             {"--scene", "NAME", "begins there instead of in a battle", scene},
             {"--player", "NAME", "veteran has a bit of everything, pupil has fought his first battle", player}}));
    if (!line.read(argc, argv)) return line.status();
    if (folder.empty()) return line.refuse("--pictures FOLDER is missing");
    std::string problem;
    platform::Window window;
    if (!window.open("Film", options, true, problem)) {
        std::fprintf(stderr, "%s\n", problem.c_str());
        return 1;
    }
    std::filesystem::create_directories(folder);
    World world({std::max<std::uint64_t>(options.seed, 1), options.data});
    World::Use use(world);
    screen() = options.screen();
    if (auto map = enumFromText<MINI_MAP>(land)) PLAYER_SCENE_DATA::SELECTED_MINI_MAP = *map;
    if (crowd > 0) Crowd::add(world, crowd);
    startGame(world, scene);
    if (player == "veteran") makeVeteran(*PlayerData::Instance);
    if (player == "pupil") PlayerData::Instance->PlayerDataFile.IsPassedGamePlayTutorial = true;

    Film film(world, window, options, folder);
    bool isUnderstood = true;
    for (std::string line; std::getline(std::cin, line);) isUnderstood = film.play(line) && isUnderstood;
    return isUnderstood ? 0 : 2;
}
