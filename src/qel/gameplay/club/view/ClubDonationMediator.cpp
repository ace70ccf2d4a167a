/*
 * Shows one technology point of the club with up to three cards, each a way to donate to it, and
 * sends the donations. refresh() rebuilds the cards from the club's current data and runs on entry
 * and after each event that can change a price, a count or the progress. A tap goes through
 * donate(), which checks, asks if needed and sends the request; the success event then redraws the
 * popup. The donors' names take a separate request, so they are fetched less often than the rest
 * is drawn.
 */
#include "qel/gameplay/club/view/ClubDonationMediator.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "protocol/club.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/base/widgets/TextFloatWidget.h"
#include "qel/gameplay/club/view/FreeLayer.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/utils/Audio.h"

namespace qel {

using namespace protocol::club;

void ClubDonationMediator::enterWithData(const ShowDonation& data) {
  _data = data;
  // point() dereferences the lookup without a check, so everything below relies on the point
  // existing. The close is put off until this method has returned.
  if (!_clubs.getTechPoint(data.techId, data.pointId)) return after(0, [this] { close(); });
  _float = &bindWidget<TextFloatWidget>("mainpanel.float");
  mapEvent(EVT_CLUBDONATE_SUCC, [this](const ClubDonated& donated) {
    _float->floatText("+" + std::to_string(donated.exp), "gold");
    if (donated.full) showTip(text("Club_HatFull"));
    refresh();
    showDonors();
  });
  // Progress is redrawn at once, but the names are just marked as outdated. The player's own
  // donation, handled above, fetches them directly.
  mapEvent(EVT_CLUB_GROWTH, [this](const None&) {
    refresh();
    _hasNewDonation = true;
  });
  // After another member's donation, asks the server who it was, but not for each donation, because every member who
  // has this popup open asks.
  askEvery(5, [this] {
    // Reads and clears the mark in one step, so ten donations within one interval cost one
    // request, and a quiet interval costs none.
    if (std::exchange(_hasNewDonation, false)) showDonors();
  });
  // The player may have left the club or been removed from it while the popup was open.
  mapEvent(EVT_CLUB_REFRESHCLUBINFO_SUCC, [this](const None&) {
    if (!_clubs.getHasJoinClub()) close();
  });
  // On a new day the donations begin anew.
  mapEvent(EVT_RESET_DONE, [this](const auto&) {
    _clubs.requestClubSimpleInfo();
    showDonors();
  });
  mapEvent(EVT_CLUB_PUSHREDPOINT_SUCC, &ClubDonationMediator::refresh);
  // The price of all donations together depends on how many the player has left.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &ClubDonationMediator::refresh);
  // The popup has the shape of a hat. A tap on the hole or the rim must not close it, as a tap beside the popup does.
  for (const char* part : {"mainpanel.hat", "mainpanel.rim"}) onTap(part, [] {});
  refresh();
  // Hidden until the answer arrives, so that no placeholder text shows.
  child("mainpanel.givers").setVisible(false);
  showDonors();
  // Lessons press the first card's button.
  if (!_ways.empty())
    setClickEnv("clubDonate.donation_btn", child("mainpanel.cells.donateCell1.Button_donate"),
                [this] { donate(_ways.front(), false); });
  notifyWaiting("enter_club_donate_view");
}

void ClubDonationMediator::refresh() {
  const ClubTechPoint& point = this->point();
  view().child<Sprite>("mainpanel.icon").setPicture(Pictures::icon(point.getIcon(), 42));
  setText("mainpanel.name", point.getName());
  setText("mainpanel.level",
          point.isTop() ? text("Level_Max") : text("Friend_Level", Value::map({{"level", point.getLevel()}})));
  // At the top level there is no next step to count towards, so the needed amount stands on both
  // sides, such as 500/500.
  const std::int64_t needed = point.getUpgradeExp(), exp = point.isTop() ? needed : point.getExp();
  view().child<Bar>("mainpanel.progbackimg.loadingbar").setPercent(point.getPercent());
  setText("mainpanel.progbackimg.Text_pro", GameStyle::amountText(exp) + "/" + GameStyle::amountText(needed));
  child("mainpanel.progbackimg.next").setVisible(!point.isTop());
  setText("mainpanel.progbackimg.next", text("Club_HatToLevel", Value::map({{"level", point.getLevel() + 1}})));
  // This is what is left today, not what has been used: with 2 of 5 donations made it reads 3/5.
  const int left = _clubs.getClub().getCurDonateCount();
  setText("mainpanel.todaynum", std::to_string(left) + "/" + std::to_string(_clubs.getMaxDonateCount()));
  GameStyle::setCostText(label("mainpanel.todaynum"), left > 0);

  _ways = point.getDonationList();
  // Locked ways go before the list is cut to three, so they take no card from an open one. If the
  // second of five is locked, the first, third and fourth are shown.
  std::erase_if(_ways, [this](const ClubDonation& way) { return !_clubs.isDonationPointUnlock(way.memberLimit); });
  if (_ways.size() > 3) _ways.resize(3);
  Node& cells = freeLayerOf(child("mainpanel.cells"));
  // A way to donate may have closed, because it needs more members than the club has now.
  while (cells.children().size() > _ways.size()) cells.children().back()->remove();
  for (std::size_t i = 0; i < _ways.size(); ++i) {
    const std::string name = "donateCell" + std::to_string(i + 1);
    Node* cell = cells.find(name);
    // Cards are found again by name and kept across refreshes, so their buttons are connected
    // once, when the card is made.
    if (!cell) {
      cell = &cells.add(child("pointcell").clone());
      cell->setVisible(true).setName(name).setAnchor({0.5f, 0.5f});
      // The handler keeps the index, not the way, because each refresh replaces _ways. The index
      // stays in range, since surplus cards are removed in the same refresh.
      onTap(cell->child("Button_donate"), [this, i] { donate(_ways[i], false); });
      onTap(cell->child("Button_donate_0"), [this, i] { donate(_ways[i], true); });
    }
    // The cells are spread like a hand of cards.
    const float place = static_cast<float>(i) - static_cast<float>(_ways.size() - 1) / 2;
    // Three cards get the places -1, 0 and 1: x is -202, 0 and 202, y is -8, 0 and -8, and the
    // rotation is -4, 0 and 4. Two cards get -0.5 and 0.5, so they stay centred.
    cell->setPosition(202 * place, -8 * place * place).setRotation(4 * place);
    fill(*cell, _ways[i]);
  }
}

/// Shows who has donated to the point today.
void ClubDonationMediator::showDonors() {
  _clubs.askQuietly(
      kDonationInfo, {.pointId = _data.pointId}, bind([this](const Donors& today) {
        // Each donor becomes a nickname with his number of donations, such as "Fox (3)". With no
        // donors the line is hidden.
        std::vector<std::string> names;
        for (const Donors::Donor& one : today.gifts)
          names.push_back(one.nickname + " (" + std::to_string(one.times) + ")");
        child("mainpanel.givers").setVisible(!names.empty());
        setText("mainpanel.givers", text("Club_GiversToday", Value::map({{"names", _clubs.getNamesStr(names)}})));
      }));
}

void ClubDonationMediator::fill(Node& cell, const ClubDonation& way) {
  const int left = _clubs.getClub().getCurDonateCount(), several = timesOf(way, true);
  cell.child<Sprite>("bg").setPicture(Pictures::icon(way.boardIcon, 62));
  // Promises no more than the day still allows: a way worth 50 exp shows +30 when 30 are left.
  cell.child<Label>("expnum").setText("+" + std::to_string(std::min(point().getExpOf(way, 1), expLeftToday())));
  cell.child<Label>("iconnum").setText("+" + std::to_string(way.currencyNum));
  // Prices one button for the given number of donations. It runs once for the single donation and
  // once for the donation of several, so both follow the same rules.
  const auto cost = [&](const char* button, const char* icon, const char* number, int times) {
    const std::int64_t amount = way.demand * times;
    // When the exp no longer fits into the day, donate() asks by itself, so PriceGuard needn't.
    const bool fits = !point().isTop() && point().getExpOf(way, times) <= expLeftToday();
    PriceGuard::cover(client(), cell.child<Button>(button)).setPrice(Amounts(fits ? 1 : 0, {way.type, amount}));
    cell.child<Sprite>(icon).setPicture(get<IconFactory>().createPic(way.type));
    cell.child<Label>(number).setText(GameStyle::amountText(amount));
    // Compares the bag with the whole amount, so the single price can look affordable while the
    // price for several does not.
    GameStyle::setCostText(cell.child<Label>(number), world().get<Bag>().count(way.type) >= amount);
  };
  for (const auto& [name, look] :
       {std::pair("Button_donate", "heading 22"), std::pair("Button_donate_0", "heading 18")}) {
    auto& button = cell.child<Button>(name);
    button.setEnabled(left > 0);
    button.child<Label>("Text_17").setStyle(
        Skin::text(std::string(look) + (left > 0 ? "" : " quiet"), button.surface()));
  }
  // All ways to donate share one number of donations a day.
  cell.child<Label>("Button_donate_0.Text_17")
      .setText(left > 0 ? text("Club_GiveAll", Value::map({{"num", several}})) : text("Club_DoneToday"));
  for (const char* price : {"costicon0", "cost0"}) cell.child(price).setVisible(left > 0);
  cost("Button_donate", "costicon", "cost", 1);
  cost("Button_donate_0", "costicon0", "cost0", several);
  // Below this level the button for several donations is hidden, and the single one moves down
  // from 176 to 150 to fill the gap.
  const bool all = world().get<Player>().getLevel() >= world().config().constant("ClubDonation_OneKeyLevel").integer();
  cell.child("Button_donate_0").setVisible(all);
  cell.child("Button_donate").setPosition(cell.size().width / 2, all ? 176 : 150);
}

// The order of the checks matters: a full point and a used-up day are reported before money is
// looked at, and a player who can't pay is sent to the sources of the currency instead of being
// asked to confirm.
void ClubDonationMediator::donate(const ClubDonation& way, bool all) {
  if (way.type == CurrencyIdKind::kGold) get<Audio>().play("Se_Alert_Coin");
  if (way.type == CurrencyIdKind::kDiamond) get<Audio>().play("Se_Alert_Gem");
  if (point().isTop()) return showTip(text("11438"));
  if (_clubs.getClub().getCurDonateCount() < 1) return showTip(text("ClubDonationNoTimes_Tips"));
  const int times = timesOf(way, all);
  if (world().get<Bag>().count(way.type) < way.demand * times) return popup(kSourceView, {.id = way.type});
  // Takes the way by value, because the answer to the question may come after a refresh has
  // replaced _ways, which the reference points into. The last argument is 0 for as many as
  // possible and 1 for a single donation.
  const auto give = [this, way, all] { _clubs.requestClubDonate(_data.techId, _data.pointId, way, all ? 0 : 1); };
  // Asks before diamonds are paid for exp that no longer fits into the day. Gold is taken without a question.
  if (way.type != CurrencyIdKind::kDiamond || point().getExpOf(way, times) <= expLeftToday()) return give();
  // Names what still fits: if the donations are worth 150 exp and 100 are left, the text says 100.
  // With nothing left it says that the limit is reached.
  const std::string news =
      expLeftToday() > 0 ? text("Club_HatNearlyFull", Value::map({{"num", expLeftToday()}})) : text("Club_HatFull");
  const Value price = Value::map({{"num", way.demand * times}, {"what", text(way.type + "_Name")}});
  popup(kAlertView,
        {.content = news + "\n" + text("Pay_Sure", price), .sureBtn = true, .cancelBtn = true, .pays = true},
        [give](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) give();
        });
}

int ClubDonationMediator::timesOf(const ClubDonation& way, bool all) {
  // At least 1 even if the point needs none, so that the button has a price and a number to show.
  return all ? std::max(point().getDonationsNeeded(way, _clubs.getClub().getCurDonateCount()), 1) : 1;
}

std::int64_t ClubDonationMediator::expLeftToday() const {
  const ClubInfo& info = _clubs.getClubInfoOj();
  // The exp gained today may exceed the limit. 1040 of 1000 gives 0, not -40, which would
  // otherwise appear as a negative gain on the cards.
  return std::max<std::int64_t>(info.expLimit - info.expToday, 0);
}

}  // namespace qel
