#pragma once
// How well single figures can be told in a fight: which of them are hidden behind others.
#include <algorithm>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/KingdomManagerClient.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Screen.h"
#include "platform/Renderer.h"

class Crowding {
public:
    int figures = 0, hidden = 0;  // hidden: more than half of what can be seen of it alone

    // Counts those who stand on the field now. The archers on the walls are left out.
    void count(platform::Renderer& renderer, int width, int height) {
        width /= 2, height /= 2;  // enough, and four times as quick
        std::vector<const engine::Skeleton*> shown;
        const KingdomManagerClient* views = KingdomManagerClient::current();
        for (const ClientKingdom* side : {views->HomeKingdom(), views->EnemyKingdom()})
            for (const ClientTeamSoldier* team : side->Army)
                for (const ClientSoldier* unit : team->Soldiers)
                    if (unit->JobClass != SOLDIER_CLASS::BOW_MAN && unit->GetSpineSkeleton().color().a == 1)
                        shown.push_back(&unit->GetSpineSkeleton());
        std::ranges::stable_sort(shown, std::greater(), [](auto* figure) { return figure->object().position().z; });

        const std::vector<std::uint32_t> together = picture(shown, 0, renderer, width, height);
        for (std::size_t i = 0; i < shown.size(); ++i) {
            const auto alone = picture({shown[i]}, i, renderer, width, height);
            const auto all = std::ranges::count(alone, colorOf(i)), free = std::ranges::count(together, colorOf(i));
            if (all == 0) continue;
            ++figures;
            if (free * 2 < all) ++hidden;
        }
    }

private:
    // Each in a colour of its own.
    static std::uint32_t colorOf(std::size_t i) { return 0xff0000ffu | static_cast<std::uint32_t>(i + 1) << 8; }

    static std::vector<std::uint32_t> picture(const std::vector<const engine::Skeleton*>& figures, std::size_t first,
                                              platform::Renderer& renderer, int width, int height) {
        engine::DrawList list;
        list.clear(engine::screen().visible());
        const engine::Painter field{list, engine::Camera::main()->view(), 1 / engine::kPixelsPerUnit, 1};
        for (std::size_t i = 0; i < figures.size(); ++i) {
            engine::Skeleton& figure = const_cast<engine::Skeleton&>(*figures[i]);
            const engine::Color color = figure.fillColor;
            const float phase = figure.fillPhase;
            figure.fillColor = {1, static_cast<float>(first + i + 1) / 255, 0};
            figure.fillPhase = 1;
            list.setFill(figure.fillColor, 1);
            figure.paint(field);
            figure.fillColor = color;
            figure.fillPhase = phase;
        }
        return renderer.picture(list, width, height);
    }
};
