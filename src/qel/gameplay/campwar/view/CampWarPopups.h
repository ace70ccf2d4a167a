#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

inline constexpr View<> kCampWarNoticeView{"campWarNoticeView"};
inline constexpr View<> kCampWarNoticeEditView{"campWarNoticeEditView"};
inline constexpr View<> kCampWarGuideView{"campWarGuideView"};
inline constexpr View<> kCampWarReportView{"campWarReportView"};
/// "total" shows what the week and honour bring, "score" the week alone, anything else honour alone.
struct CampWarRankReward {
  std::string rewardShowType = "total";
  template <class F>
  void fields(F& f) {
    f("rewardShowType", rewardShowType);
  }
};
inline constexpr View<CampWarRankReward> kCampWarRankRewardView{"campWarRankRewardView"};

/// What hangs on the camp's door, signed and dated. Title holders may write it.
class CampWarNoticeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  CampWarSystem& _system = get<CampWarSystem>();
};

/// Whoever finds that somebody else wrote meanwhile reads that first, or writes over it.
class CampWarNoticeEditMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}

 private:
  void send(std::int64_t createTime);
  CampWarSystem& _system = get<CampWarSystem>();
  std::int64_t _read = 0;  // when the notice was written that this one takes the place of
};

/// Whose the hall is, and the two things to know before the first march. It goes by itself.
class CampWarGuideMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override;

 private:
  bool _mayClose = false;
};

/// What places bring at the end of the week.
class CampWarRankRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CampWarRankReward& data);

 private:
  struct Row {
    std::string words;  // or a band of places with its reward
    int from = 0, to = 0;
    std::string reward;
  };
  void addRanks(const Value& ids);
  void fill(Node& cell, const Row& row);
  std::vector<Row> _rows;
};

/// The latest fights of the player, and of the whole camp.
class CampWarReportMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void showTab(int tab);
  void fill(Node& cell, const CampWarReport& report);
  CampWarSystem& _system = get<CampWarSystem>();
  int _tab = 1;
  std::vector<CampWarReport> _reports;
};

}  // namespace qel
