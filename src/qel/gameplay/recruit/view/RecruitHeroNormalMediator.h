#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/recruit/model/LimitHeroUpActivity.h"

namespace qel {

class Button;
class DrawPriceWidget;
class Figure;

/// Which pools a page has posters for.
struct RecruitPools {
  // Only the pool with equipment.
  bool equipOnly = false;
  // Only the pools of this LimitHeroUpActivity; "" for those that are always open.
  std::string activityId = {};
};

// The pages of the two recruiting screens. Nobody else opens them.
inline constexpr InnerView<RecruitPools> kRecruitHeroNormalView{"recruitHeroNormalView"};
inline constexpr InnerView<RecruitPools> kRecruitEquipNewView{"RecruitEquipNewView"};
inline constexpr InnerView<RecruitPools> kLimitHeroUpView{"LimitHeroUpView"};

/// A poster for each pool, with buttons for one draw and for ten. On the stage heroes show themselves in turn, or only
/// the one who is more likely now.
class RecruitHeroNormalMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView(const RecruitPools& pools);
  void refreshView() override;
  void adjustLayout(const ViewFrame& frame) override;

 private:
  struct Offer {
    std::string poolId;
    Button* button;
    DrawPriceWidget* price;
    // Whether the button offers a free draw.
    bool free = false;
  };
  void addPoster(const char* name, const char* icon);
  void addOffer(Node& poster, const char* button, const std::string& poolId);
  void refreshNotes();
  void watchFreeDraws();
  std::string noteOf(const std::string& poster) const;
  /// The activity whose pools the page has; null for the pools that are always open.
  const LimitHeroUpActivity* heroUp() const;
  std::vector<Recruit::Box> boxes() const;
  void showNextHero();

  std::string _activityId;
  // Whether the player can choose here to save his coupons for the pools of activities.
  bool _canSaveCoupons = false;
  std::vector<Offer> _offers;
  Figure* _figure = nullptr;
  std::size_t _nextHero = 0;
};

}  // namespace qel
