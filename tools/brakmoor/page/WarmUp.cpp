#include "tools/brakmoor/page/WarmUp.h"

#include <utility>

#include "engine/sound/AudioStream.h"
#include "profile/SavedBattle.h"

namespace {

// Written to and given back: what the game asks for next is there at once.
void takeMemory() {
    constexpr std::size_t kReady = 2 << 20;  // bytes
    const std::string filled(kReady, ' ');
    asm volatile("" : : "r"(filled.data()) : "memory");  // or the compiler would leave it out
}

// Whatever the bytes, the decoder makes a noise of them.
void decodeSound() {
    constexpr char kBytes = 100, kWholeBand = '\xf8';  // 0.02 seconds, one channel
    constexpr int kPackets = 4;
    engine::AudioClip noise;
    noise.size = (kPackets - 1) * engine::AudioClip::kPacket;
    unsigned dice = 1;
    for (int packet = 0; packet < kPackets; ++packet) {
        noise.packets += {kBytes, 0, kWholeBand};
        for (char i = 1; i < kBytes; ++i)
            noise.packets += static_cast<char>((dice = dice * 1664525 + 1013904223) >> 24);
    }
    float samples[engine::AudioClip::kPacket];
    engine::AudioStream(std::make_shared<const engine::AudioClip>(std::move(noise))).read(samples, std::size(samples));
}

// As much as a real one, for a long text is compressed in more ways than a short one.
void packBattle() {
    constexpr int kParts = 40, kGroups = 40;
    LongSave file{SavedBattleData()};
    for (int part = 0; part < kParts; ++part) {
        for (int i = 0; i < kGroups; ++i)
            file.add(engine::join(R"({"F":)", part * kGroups + i, R"(,"C":[{"C":13,"P":["57",")", i * i * 0.37f,
                                  R"("]}]})"));
        file.pack();
    }
}

}  // namespace

void WarmUp::step() {
    takeMemory();
    if (std::exchange(isDone_, true)) return;
    decodeSound();
    packBattle();
}
