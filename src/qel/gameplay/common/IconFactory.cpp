#include "qel/gameplay/common/IconFactory.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Note.h"
#include "engine/Pictures.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/setting/model/PlayerHeadRow.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

/// The hero's id, such as "H002", for that id or for the name of the hero's model, "Model_H002".
std::string heroIn(std::string_view model) {
  constexpr std::string_view kMark = "Model_";
  return std::string(model.starts_with(kMark) ? model.substr(kMark.size()) : model);
}

/// Returns the label with this name in a cell, for a hero's level or stars. Adds it if the cell doesn't have it yet,
/// since cells are used again for other heroes. `at` is its place in the cell, from 0 to 1.
Label& extraLabel(Cell& cell, const char* name, std::string_view style, Vec2 at, Vec2 anchor) {
  if (Node* found = cell.find(name)) return found->as<Label>();
  Label& label = cell.make<Label>("", Skin::text(style));
  label.setName(name).setAnchor(anchor).setPosition(at.x * cell.size().width, at.y * cell.size().height);
  return label;
}

// Pixels. When a star has less room, the cell shows one star and a number.
constexpr float kStarWidth = 18;

void hideExtras(Cell& cell) {
  for (const char* name : {"level", "stars", "whose"})
    if (Node* extra = cell.find(name)) extra->setVisible(false);
}

/// Adds a small head to a piece of equipment that shows which hero it belongs to, because the pieces look alike.
void showWhose(Cell& cell, RowOf<"Item"> item) {
  const std::string_view kind = item["SubType"].view();
  if (kind != ItemType::kEquip && kind != ItemType::kEquipPiece) return;
  if (Node* last = cell.find("whose")) last->remove();
  const Size size = cell.size();
  cell.add(makePortrait(item["TargetId"]["hero"].view(), size.width * 0.34f))
      .setName("whose")
      .setPosition(size.width * 0.82f, size.height * 0.8f)
      .setTouchable(false);
}

}  // namespace

void IconFactory::show(Cell& cell, const Reward& reward, const IconStyle& style) {
  const RewardSystem& rewards = world().get<RewardSystem>();
  if (reward.type == RewardType::kHero) return show(cell, HeroIcon{reward.code, rewards.getQuality(reward)}, style);
  hideExtras(cell);
  showWhose(cell, world().config().row<"Item">(reward.code));
  cell.setPicture(Pictures::get(rewards.getPicture(reward)));
  cell.setQuality(rewards.getQuality(reward));
  cell.setCount(style.showAmount && reward.amount > 1 ? GameStyle::amountText(reward.amount) : "");
  if (style.tips) bindTouchHander(cell, reward);
}

void IconFactory::show(Cell& cell, std::string_view id, std::int64_t amount, const IconStyle& style) {
  show(cell, Reward{.code = std::string(id), .amount = amount}, style);
  if (style.showAmount && amount == 1) cell.setCount("1");
}

void IconFactory::show(Cell& cell, const HeroIcon& hero, const IconStyle& style) {
  const std::string id = heroIn(hero.id);
  cell.setPicture(Pictures::get("head_Model_" + id));
  cell.setQuality(hero.quality);
  cell.setCount("");
  Label& level = extraLabel(cell, "level", "number small outlined", {0.93f, 0.84f}, {1, 0.5f});
  level.setText(hero.level > 0 ? std::to_string(hero.level) : "");
  level.setVisible(hero.level > 0);
  Label& stars = extraLabel(cell, "stars", "small gold outlined", {0.5f, 0.13f}, {0.5f, 0.5f});
  const float room = cell.size().width * 0.9f;
  stars.setFit({room, 24});
  const bool fits = static_cast<float>(hero.star) * kStarWidth <= room;
  std::string row = fits ? "" : "\u2605" + std::to_string(hero.star);
  for (int i = 0; fits && i < hero.star; ++i) row += "\u2605";
  stars.setText(row);
  stars.setVisible(hero.star > 0);
  if (style.tips) bindTouchHander(cell, {.type = RewardType::kHero, .code = id});
}

void IconFactory::clear(Cell& cell) {
  hideExtras(cell);
  cell.setPicture(Picture());
  cell.setQuality(0);
  cell.setCount("");
}

std::unique_ptr<Cell> IconFactory::createRewardIcon(const Reward& reward, const IconStyle& style) {
  auto cell = std::make_unique<Cell>(style.size);
  show(*cell, reward, style);
  return cell;
}

std::unique_ptr<Cell> IconFactory::createIcon(std::string_view id, std::int64_t amount, const IconStyle& style) {
  auto cell = std::make_unique<Cell>(style.size);
  show(*cell, id, amount, style);
  return cell;
}

std::unique_ptr<Cell> IconFactory::createHeroIcon(const HeroIcon& hero, const IconStyle& style) {
  auto cell = std::make_unique<Cell>(style.size);
  show(*cell, hero, style);
  return cell;
}

void IconFactory::fill(Node& row, const Rewards& rewards, const IconStyle& style) {
  row.removeChildren();
  for (const Reward& reward : rewards) row.add(createRewardIcon(reward, style));
}

Picture IconFactory::createPic(std::string_view id) const {
  const RewardSystem& rewards = world().get<RewardSystem>();
  return Pictures::get(rewards.getPicture({.code = std::string(id)}));
}

std::unique_ptr<Node> IconFactory::createPlayerIcon(std::string_view headId, float diameter,
                                                    std::string_view frameId) const {
  const auto* head = world().config().find<PlayerHeadRow>(headId);
  const std::string hero = heroIn(head ? head->model : std::string(headId));
  const auto frame = world().config().row<"Frame">(frameId);
  return frame.has("Color") ? makePortrait(hero, diameter, GameStyle::stringToColor(frame["Color"].text()))
                            : makePortrait(hero, diameter);
}

Node& IconFactory::showPlayer(Node& panel, std::string_view headId, std::string_view frameId) const {
  panel.removeChildren();
  Node& head = panel.add(createPlayerIcon(headId, panel.size().width, frameId));
  head.setPosition(panel.size().width / 2, panel.size().height / 2);
  return head;
}

void IconFactory::bindTouchHander(Node& icon, const Reward& reward) {
  // Cells are filled again and again: the newest reward counts, and one listener is enough.
  const bool bound = Note<Reward>::find(icon);
  auto& shown = Note<Reward>::on(icon);
  shown.value = reward;
  if (bound) return;
  shown.keep(icon.tapped().connect([this, &shown] {
    get<Audio>().play("Se_Click_Common_3");
    popup(kItemTipsView, shown.value);
  }));
}

}  // namespace qel
