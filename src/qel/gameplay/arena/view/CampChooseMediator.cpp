/*
 * Lets the player pick a camp. Opening the popup sends two separate requests, one for the camps
 * and one for a line of news, and each answer fills its own part of the screen. A tap on a camp
 * asks for confirmation, and only then is the request to join sent.
 */
#include "qel/gameplay/arena/view/CampChooseMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/AlertView.h"
#include "qel/gameplay/arena/model/GroupRow.h"
#include "qel/gameplay/campwar/api.h"
#include "qel/gameplay/common/CampCrest.h"

namespace qel {

void CampChooseMediator::enterWithData() {
  // Stays hidden until there is news, and also when the news turns out to be empty.
  child("joined").setVisible(false);
  child("dark").setVisible(isCampWarRestDay(world()));
  get<CampSystem>().requestQueryCampInfo(
      bind([this](std::vector<CampSystem::Camp> camps, const std::string& best) { showCamps(camps, best); }));
  get<CampSystem>().requestQueryBroadCast(bind([this](const std::string& news) {
    setText("joined", news);
    child("joined").setVisible(!news.empty());
  }));
}

void CampChooseMediator::showCamps(const std::vector<CampSystem::Camp>& camps, const std::string& recommended) {
  child("camps").removeChildren();
  for (const CampSystem::Camp& camp : camps) {
    const GroupRow& row = world().config().row<GroupRow>(camp.id);
    // The node "camp" is the pattern for all cards: each camp gets a copy, which is made visible
    // and named after the camp's id.
    Node& node = child("camps").add(child("camp").clone());
    node.setVisible(true).setName(camp.id);
    node.child<Sprite>("card.crest").setPicture(Pictures::icon(campCrest(camp.id), 84));
    node.child<Label>("card.name").setText(text(row.name));
    node.child<Label>("card.count").setText(text("Camp_Count", Value::map({{"num", camp.count}})));
    auto figure = std::make_unique<Figure>(row.hero, 0.6f);
    figure->setPosition(60, 0);
    figure->play("stand");
    node.child("card.host").add(std::move(figure));
    // True if some other camp has more members. With four equal camps no card is marked, even if
    // one is recommended.
    const bool small = std::ranges::any_of(camps, [&](const auto& other) { return other.count > camp.count; });
    node.child("best").setVisible(small && camp.id == recommended);
    // The id is copied, because the list of camps is gone by the time of a tap.
    onTap(node, [this, id = camp.id] { choose(id); });
  }
}

void CampChooseMediator::choose(const std::string& camp) {
  const std::string name = text(world().config().row<GroupRow>(camp).name);
  popup(kAlertView,
        {.title = name,
         .content = text("Camp_Sure", Value::map({{"camp", name}})),
         .okText = text("Camp_Join"),
         .sureBtn = true,
         .cancelBtn = true},
        [this, camp, name](const AlertAnswer& answer) {
          if (answer.response != AlertResponse::kOK) return;
          // The popup closes only in the answer to this request, so until then the player still
          // sees the camps.
          get<CampSystem>().requestEnterCamp(camp, bind([this, name] {
                                               showTip(text("Camp_Welcome", Value::map({{"camp", name}})));
                                               close();
                                             }));
        });
}

}  // namespace qel
