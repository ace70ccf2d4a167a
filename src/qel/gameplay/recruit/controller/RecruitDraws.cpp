/*
 * Takes a draw from the tap to the result screen. draw checks the price and may ask the player,
 * send picks the request that fits the pool, and the result is not opened by either of them.
 * Instead showUnseenDraw compares the serial of the newest draw with the one stored in the custom
 * data, whenever the player is synchronized or a view is shown. So a draw from an earlier session
 * opens by the same path as a new one, until markSeen stores its serial.
 */
#include "qel/gameplay/recruit/controller/RecruitDraws.h"

#include <algorithm>

#include "qel/base/AlertView.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/RecruitSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/model/LimitRecruitActivity.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// Keys of the player's custom data.
constexpr std::string_view kSeenKey = "RecruitSeen", kSavesCouponsKey = "SavesInvitations";

/// Screens above which the result of a draw opens: those in which the player draws, and home, for a draw that was never
/// shown to its end.
constexpr std::string_view kScreens[] = {kHomeView.name, kRecruitHeroView.name, kRecruitEquipView.name,
                                         kLimitRecruitView.name};

}  // namespace

RecruitDraws::RecruitDraws(Client& client) : Actor(client) {
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &RecruitDraws::showUnseenDraw);
  // Any shown view ends the wait for the result screen. The flag has to be cleared before the
  // check, which would otherwise return at once.
  mapEvent(EVT_VIEW_SHOWN, [this](const ViewShown&) {
    _opening = false;
    showUnseenDraw();
  });
}

// Without a stored serial 0 is used, so a last draw with a serial above 0 counts as unseen.
bool RecruitDraws::hasUnseenDraw() const {
  return Recruit(world()).lastDraw().serial >
         get<CustomDataSystem>().getValue(PrefixType::kGlobal, kSeenKey, 0).integer();
}

void RecruitDraws::markSeen() {
  get<CustomDataSystem>().setValue(PrefixType::kGlobal, kSeenKey, Recruit(world()).lastDraw().serial);
}

// Opens the result only if none is being opened, a scene exists, and the top view is one of
// kScreens. A draw that arrives under another view stays unseen and is found again when a fitting
// view is shown.
void RecruitDraws::showUnseenDraw() {
  if (_opening || !client().hasScene()) return;
  const QelAreaViewMediator* top = client().scene().topView();
  const auto isTop = [top](std::string_view name) { return top && top->getViewName() == name; };
  if (std::none_of(std::begin(kScreens), std::end(kScreens), isTop)) return;
  if (!hasUnseenDraw()) return;
  // Set before the push, so that a synchronization that comes before the view is shown doesn't
  // open the result twice.
  _opening = true;
  // The player can't draw at home, so a result that opens there was left over from earlier.
  push(kRecruitHeroDiamondResultView, {.wasLeft = isTop(kHomeView.name)});
}

bool RecruitDraws::savesCoupons() const { return get<CustomDataSystem>().has(PrefixType::kGlobal, kSavesCouponsKey); }

void RecruitDraws::setSavesCoupons(bool saves) {
  get<CustomDataSystem>().setValue(PrefixType::kGlobal, kSavesCouponsKey, saves);
}

// Saving applies only to diamond pools outside activities; in the pools of activities the coupons
// are used even if the player saves them.
bool RecruitDraws::savesCouponsAt(const std::string& poolId) const {
  const auto pool = Recruit(world()).pool(poolId);
  return savesCoupons() && pool["Type"].view() == "DIAMOND" && !pool.has("OfActivity");
}

// A pool without OfActivity is open as long as it exists; the others follow their activity.
bool RecruitDraws::isOpen(const std::string& poolId) const {
  const auto pool = Recruit(world()).pool(poolId);
  return !pool.isNull() && (!pool.has("OfActivity") || get<ActivitySystem>().isActivityOpen(pool["OfActivity"].view()));
}

GrowthStep RecruitDraws::price(const std::string& poolId) const {
  return Recruit(world()).price(poolId, savesCouponsAt(poolId));
}

std::string RecruitDraws::freeDrawText(const std::string& poolId) const {
  const int left = Recruit(world()).freeDrawsLeft(poolId);
  return left > 1 ? text("Recruit_FreeOf", Value::map({{"num", left}})) : text("Recruit_Free");
}

std::string RecruitDraws::promisedName(std::string_view heroId) const {
  const std::string name = get<HeroSystem>().getHeroName(heroId).name;
  return get<HeroSystem>().hasHero(heroId) ? text("Recruit_SnippetsOf", Value::map({{"name", name}})) : name;
}

// A promised hero goes before a promised rarity. For the latter the key is put together: only
// pieces and one draw left give "Recruit_PromisedSnippetsNow".
std::string RecruitDraws::promiseText(const std::string& poolId) const {
  const Recruit::NextGuarantee guarantee = Recruit(world()).nextGuarantee(poolId);
  if (guarantee.draws <= 0 || !isOpen(poolId)) return {};
  if (!guarantee.hero.empty())
    return text(guarantee.draws == 1 ? "Recruit_LatestNow" : "Recruit_Latest",
                Value::map({{"name", promisedName(guarantee.hero)}, {"num", guarantee.draws}}));
  const std::string key = guarantee.onlyPieces ? "Recruit_PromisedSnippets" : "Recruit_Promised";
  return text(guarantee.draws == 1 ? key + "Now" : key,
              Value::map({{"what", text("Rarity_" + std::to_string(guarantee.rarity))}, {"num", guarantee.draws}}));
}

// The steps go from cheap to final: a refusal, a free draw, a check of what the player owns, and
// only then the question about diamonds. Each way out before send leaves the player's goods and
// _lastPrice as they were.
void RecruitDraws::draw(const std::string& poolId) {
  const GrowthStep price = this->price(poolId);
  // The number of the refusal is also the key of its text.
  if (price.refusal != 0) return showTip(text(std::to_string(price.refusal)));
  if (price.costs.empty()) return send(poolId);
  // Diamonds, if the price has any, are the last entry; coupons that cover a part of it stand
  // before them.
  const bool takesDiamonds = price.costs.back().id == CurrencyIdKind::kDiamond;
  if (!get<BagSystem>().checkCostEnough(price.costs, takesDiamonds ? Shortage::Source : Shortage::Tip)) return;
  // One kind of cost, or a price without diamonds, needs no question.
  if (price.costs.size() == 1 || !takesDiamonds) return send(poolId);
  // The player has too few coupons, and diamonds have to cover the rest. He is asked each time, because he can't agree
  // to that in advance.
  const std::int64_t coupons = price.costs.front().amount;
  // The first cost is what the coupons cover. If a draw costs 10 coupons and this amount is 3, the
  // text names 3 coupons, 7 missing, and the diamonds that replace them.
  const Value words = Value::map({{"num", coupons},
                                  {"missing", Recruit(world()).pool(poolId)["CouponCost"].integer() - coupons},
                                  {"price", GameStyle::amountText(price.costs.back().amount)}});
  popup(kAlertView,
        {.title = text("Recruit_FewInvitations"),
         .content = text("Recruit_PayInstead", words),
         .sureBtn = true,
         .cancelBtn = true,
         .pays = true},
        [this, poolId](const AlertAnswer& answer) {
          // With any other answer nothing is sent.
          if (answer.response == AlertResponse::kOK) send(poolId);
        });
}

void RecruitDraws::send(const std::string& poolId) {
  get<Audio>().play("Se_Click_Recruit");
  // Noted before the request, because the draw itself can change the price, for instance by using
  // up a free draw or the last coupons.
  _lastPrice = price(poolId).costs;
  // Pools of activities are drawn through the activity system; for them the branches for free and
  // usual draws below are not reached.
  if (const std::string activity = Recruit(world()).pool(poolId)["OfActivity"].text(); !activity.empty())
    return get<ActivitySystem>().requestDoActivity(
        activity, Value::map({{"doActivityType", LimitRecruitActivity::kDraw}, {"drawCardId", poolId}}));
  if (Recruit(world()).isFree(poolId)) return get<RecruitSystem>().requestFreeDraw(poolId);
  // Sends the same choice about coupons that price used, so that the request matches the price the
  // player has seen.
  get<RecruitSystem>().requestRecruit(poolId, savesCouponsAt(poolId));
}

}  // namespace qel
