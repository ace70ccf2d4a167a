/*
 * Lets the player pick a ready greeting from a table or type one. Both ways end in choose(), which
 * sends the request with either the index or the text set and the other left empty, and closes the
 * popup only when the answer arrives.
 */
#include "qel/gameplay/club/view/ClubWelcomeMediator.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "protocol/club.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/club/api.h"

namespace qel {

using namespace protocol::club;

void ClubWelcomeMediator::enterWithData() {
  const ClubInfo& info = get<ClubSystem>().getClubInfoOj();
  const Value& words = world().config().constant("Club_WelcomeMsg");
  auto& table = view().child<TableView>("main.words");
  table.onTap("", [this](int row) { choose({.index = row, .text = {}}); });
  table.show(words.size(), [this, &words, &info](Node& cell, int row) {
    cell.child<Label>("text").setText(text(words.at(static_cast<std::size_t>(row) - 1).view()));
    // Rows start at 1, so 0 marks none of them. With own words and index 0 no row is marked;
    // without own words index 0 falls back to row 1, while index 3 marks row 3.
    cell.child("chosen").setVisible(row == std::max(info.welcomeIndex, info.selfEditWelMsg.empty() ? 1 : 0));
  });
  auto& field = view().child<EditBox>("main.own");
  field.setText(info.selfEditWelMsg);
  refuseBadWords(*this, field, child("main.btn_ok"), "Input_Tip1");
  onTap("main.btn_ok", [this, &field] {
    if (field.text().empty()) return showTip(text("ClubMailNotInput_Text"));
    choose({.index = {}, .text = field.text()});
  });
}

void ClubWelcomeMediator::choose(const Welcome& words) {
  get<ClubSystem>().ask(kSetWelcome, words, bind([this](const ClubNow&) { close(); }));
}

}  // namespace qel
