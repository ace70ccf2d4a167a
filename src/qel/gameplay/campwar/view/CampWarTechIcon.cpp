/*
 * Fills nodes cloned from layouts with the state of a tech row, of a tech in it or of a place
 * without one. The functions keep nothing between calls. Most parts are switched on or off by a
 * condition, so a node can be filled again when the state behind it changes.
 */
#include "qel/gameplay/campwar/view/CampWarTechIcon.h"

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/campwar/model/CampWarTechnology.h"
#include "qel/gameplay/common/GameStyle.h"

namespace qel {

// The opacity of strings on which the techs are still locked.
constexpr float kQuiet = 110;

void showTechLine(Node& line, int number, bool open) {
  line.child<Panel>("number").setLook(open ? "tag" : "night flat");
  line.child<Label>("number.text").setText(std::to_string(number));
  line.child("line").setOpacity(open ? 255 : kQuiet);
}

void showTechIcon(const Actor& screen, const CampWarTechnology& techs, Node& view, const CampWarTechIcon& icon) {
  const auto point = techs.getPoint(icon.id);
  // An unlocked line is enough for a shared tech; another one also needs getMissing to come back
  // empty. So a tech in an open line still shows as closed while something it depends on is
  // missing.
  const bool open = icon.open && (techs.isShared(icon.id) || techs.getMissing(icon.id).empty());
  view.child("open").setVisible(open);
  view.child("closed").setVisible(!open);
  // "open" and "closed" each have an icon and a name of their own, and just the visible one is
  // filled.
  Node& picture = view.child(open ? "open" : "closed");
  picture.child<Sprite>("icon").setPicture(Pictures::icon(point["Icon"].view(), 50));
  GameStyle::setClosed(picture.child("icon"), !open);
  picture.child<Label>("name").setText(screen.text(point["Name"].view()));
  view.child("formal").setVisible(!point["FormalTech"].empty());
  view.child("next").setVisible(!point["NextTech"].empty());
  view.child("through").setVisible(false);
  for (const char* string : {"formal", "next"}) view.child(string).setOpacity(open ? 255 : kQuiet);
  const bool selects = icon.select != CampWarTechIcon::Select::None;
  view.child("level").setVisible(open);
  view.child<Label>("level.text")
      .setText(std::to_string(techs.getLevel(icon.id)) + "/" + std::to_string(techs.getMaxLevel(icon.id)));
  view.child("lock").setVisible(!open);
  view.child("recommended").setVisible(icon.recommended);
  view.child("select").setVisible(selects);
  view.child("select.mark").setVisible(icon.select == CampWarTechIcon::Select::Chosen);
}

void showNoTech(Node& view, bool passing, bool open) {
  // Hiding comes first, because it also hides "through", which the next line may show again.
  for (const auto& part : view.children()) part->setVisible(false);
  view.child("through").setVisible(passing).setOpacity(open ? 255 : kQuiet);
}

}  // namespace qel
