/*
 * Shows the request that a map cell makes and turns the tapped answer into a grid action.
 * enterWithData stores the panel and the action list, fills in the texts and the picture, and
 * passes each option with its price to showOption, which leaves a price in the form of a map to
 * showCost. The stored panel is read again by choose, which sends the answer and closes the view.
 */
#include "qel/gameplay/myth/view/MythInteractiveMediator.h"

#include "common/Fields.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/grid/GridActions.h"

namespace qel {
namespace {

constexpr int kOptions = 3;
// The code of Moth Dust among the goods on a map.
constexpr std::string_view kDust = "0";

/// Shows the hero who asks, or a picture.
void showWho(Node& place, const Value& img, float scale) {
  if (img["type"].view() != "HERO") {
    auto& picture = place.make<Sprite>(Pictures::icon(img["value"].view(), 220));
    picture.setTouchable(false).setPosition(0, 110);
    return;
  }
  Figure& figure = place.make<Figure>(img["value"].view(), scale);
  figure.setTouchable(false);
  figure.play("stand", true);
}

}  // namespace

void MythInteractiveMediator::enterWithData(const GridPanel& data) {
  _panel = data.panel;
  _actions = data.actions;
  const std::string name = _panel["name"].text();
  child("main.name_bg").setVisible(!name.empty());
  setText("main.name_bg.name", text(name));
  setText("main.request.desc", text(_panel["desc"].view()));
  showWho(child("main.hero"), _panel["img"], 1.72f);
  // Options are numbered from 1 and the lists from 0, so option 3 reads index 2. Of each option's
  // costs the first entry is used.
  for (int number = 1; number <= kOptions; ++number)
    showOption(number, _panel["option"].at(static_cast<std::size_t>(number) - 1),
               _panel["cost"].at(static_cast<std::size_t>(number) - 1).at(0));
  showAfterOpening("main.options");
}

void MythInteractiveMediator::showOption(int number, const Value& option, const Value& cost) {
  const std::string path = "main.options.option" + std::to_string(number);
  child(path).setVisible(option.isText());
  if (!option.isText()) return;
  setText(path + ".btn.words", text(option.view()));
  child(path + ".btn.cost").setVisible(cost.isMap());
  onTap(path + ".btn", [this, number] { choose(number); });
  if (cost.isMap()) showCost(path + ".btn", readFields<Reward>(cost));
}

void MythInteractiveMediator::showCost(const std::string& path, const Reward& cost) {
  const RewardSystem& rewards = world().get<RewardSystem>();
  view().child<Sprite>(path + ".cost.cost_icon").setPicture(Pictures::icon(rewards.getPicture(cost), 26));
  setText(path + ".cost.cost_num", GameStyle::amountText(cost.amount));
  const MythItem* held = _system.getMythGame().getMythPlayer().getBag().getItem(cost.code);
  // Moth Dust is counted by getPerks and other goods are looked up in the bag. An item that the
  // bag doesn't hold counts as too little.
  const bool enough =
      cost.code == kDust ? _system.getMythGame().getPerks() >= cost.amount : held && held->getAmount() >= cost.amount;
  if (enough) return;
  child(path).setGray(true);
  onTap(path,
        [this, words = text("Myth_COST_FAIL", Value::map({{"num", cost.amount}, {"name", rewards.getName(cost)}}))] {
          showTip(words);
        });
}

void MythInteractiveMediator::choose(int number) {
  const bool suitcases = _panel["select"].boolean();
  const GridPos pos = GridPos::of(_panel["pos"].asInt());
  if (_actions) {
    // With "select" set, answer 2 goes out as kSelectType with index 2, otherwise as
    // kOptionSelectType with option 2.
    _actions->add(suitcases ? ActionType::kSelectType : ActionType::kOptionSelectType, pos,
                  Value::map({{suitcases ? "index" : "option", number}}));
    _actions->syncActions();
  }
  close();
}

}  // namespace qel
