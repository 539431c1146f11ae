#pragma once
// Trees of objects as XML files, one object a line: templates of units and effects, scenes, layouts of screens.
//
//   <group id="TopBar" class="MenuTopPanelController" at="0 345" size="1334 60">
//     <text   id="LevelTxt" at="-640 0" size="40 30" font="22"/>
//     <button id="FullStaminaBtn" on-click="OnFullStaminaTouch" at="300 0" size="36 36" sprite="screen/icons/plus"/>
//   </group>
//   <use file="cards/owned_card.xml" repeat="5" id="EquippmentSlots" step="140 0" set-IsOnScrollView="false"/>
//
// Elements: object sprite skeleton particles box circle camera; on a canvas also group image text button toggle scroll
// snap mask, and canvas itself.
//
// Attributes of every element: id (also its name) name tag layer active at angle scale class; on a canvas also size
// anchor pivot fillsHeight, and layout (with spacing) for a group that places its children. All others belong to the
// element's components; their tables (ComponentTable.h) list them.
//
// class="A B" adds components of the game. Their fields take the nearest descendant whose id is the field's name:
// fewest levels down, then tree order; a list takes all of that name on that level. ref-Field="path" is for exceptions:
// ids from the node down with "/" between, "." for the node itself, ".." for the one above. set-Field="value" is for
// everything that is no object.
//
// on-event="Handler(2)" calls the nearest component, from the node itself upwards, that has the handler.
//
// use puts the tree of another file (below the layouts folder) in its place; its own attributes replace those of that
// tree's root. Any element may have repeat: so many copies, each moved by step; {i} is the copy's number from 0.
//
// A template without a file comes from the game: index.xml names a maker that puts its text into the value "xml".
//
// Everything unknown, and a needed field without its object, is an error with file and line.
#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/Resources.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class TemplateSource;

class Template {
public:
    Template(World& world, std::string path, std::shared_ptr<const TemplateSource> source);

    const std::string& path() const { return path_; }

    // A new tree below the parent, or at the root of the scene. All of it is built, filled and bound, then the creation
    // hooks run, parents first, then the call returns.
    SceneObject& spawn(SceneObject* parent = nullptr) const;
    // What the root element holds, without the root: scenes.
    void spawnContent() const;

    // For reading values without a copy. These objects never live: no hooks, no changes.
    template <class T>
    const T* find() const {
        return original_->find<T>();
    }

private:
    World& world_;
    std::string path_;
    std::shared_ptr<const TemplateSource> source_;
    SceneObject* original_ = nullptr;
};

// Lets the world build its scenes from assets/Scenes/<name>.xml, the objects inside <scene>; a broken one stays empty.
// Loaded assets that nobody uses any more go with the old scene.
void useSceneFiles(World& world);

}  // namespace engine
