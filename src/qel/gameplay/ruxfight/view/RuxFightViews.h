#pragma once

#include <set>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// The tournament's screen. While the player fights in the first rounds it is a stage: he, his rival, and ten
/// footlights for the ten rounds. At all other times it shows what everybody sees.
class RuxFightMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowRuxFight& data);
  void onBack() override;
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void showTab(RuxViewType tab);
  void refresh();
  void refreshButtons();
  void refreshStage();
  void showSide(bool own, const std::string& name, const RuxTeam* team);
  void showLamps();
  void tick();
  void onClickRound(int round);
  void onClickMain();
  bool hasStage() const;

  RuxFightSystem& _system = get<RuxFightSystem>();
  RuxViewType _tab = RuxViewType::kMain;
  std::int64_t _next = 0;  // server seconds: when the evening will have gone on
};

/// Shows the page of the present stage: names, results, the last eight, or the winners.
class RuxFightMainMatchMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;
};

/// Who is on the list, and until when one can come.
class RuxFightApplyMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;

 private:
  void showTime();
  RuxFightSystem& _system = get<RuxFightSystem>();
};

/// All fights of a round, one line each; while they are on, one more a second.
class RuxFightFristMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;

 private:
  void refreshTimeView();
  void showReports();
  void showOwn();
  bool isOwn(const RuxFightReport& report) const;
  void ask(int round);
  std::size_t rows() const;
  void fillRow(Node& cell, int row);

  RuxFightSystem& _system = get<RuxFightSystem>();
  std::int64_t _running = 0;  // seconds since the fights began
  std::set<int> _asked;
};

/// The last eight as a mobile: who wins is pulled up to the next hook.
class RuxFightFinalMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;

 private:
  void refreshTimeView();
  void showPlayer(Node& slot, const RuxFightPlayer* player, int result);
  RuxFightSystem& _system = get<RuxFightSystem>();
};

/// The three best on their bills.
class RuxFightShowMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;

 private:
  RuxFightSystem& _system = get<RuxFightSystem>();
};

/// The player's own rounds, the newest first.
class RuxFightTeamMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;

 private:
  void tick();
  void fillCell(Node& cell, int index);
  void fillSide(Node& side, const std::string& name, int level, const std::vector<RuxHero>& heroes,
                const std::vector<double>& combats, int result);
  void fillBattleCell(Node& cell, int round);
  void fillFinishedCell(Node& cell, int round);
  void onClickPlay(int index);
  void onClickPlayer(int index, bool isMe);
  bool hasNoBattle(int round);
  int roundOf(int index) const;
  /// The round that comes or is on; all others are over.
  bool isBattleCell(int index) const;

  RuxFightSystem& _system = get<RuxFightSystem>();
};

/// Adda's counter: whom, how likely, two prices. One bet a day.
class RuxFightGuessMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  void refresh();
  void fillRow(Node& cell, const RuxFightOddPlayer& player);
  void onClickBet(int row, int type);
  void closeBets();

  RuxFightSystem& _system = get<RuxFightSystem>();
  int _betted = 0;  // the row whose stamp comes down
};

/// Whom to send into each round.
class RuxFightEmbattleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ArrangeRux& data);

 private:
  void refresh();
  void showRounds();
  void showHeroes();
  void choose(int round, int place);
  void onClickHero(const std::string& id);
  int firstOpen() const;
  std::vector<std::string> heroesOf(int round) const;
  int fought(const std::string& id, int round) const;
  /// How often one of so many may play in the rounds of this kind.
  int mostRounds(std::size_t heroes) const;

  RuxFightSystem& _system = get<RuxFightSystem>();
  int _round = 1, _place = 0;
};

/// Somebody and his teams: ten heroes of the first rounds, or four strips of the last.
class RuxPlayInfoMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

 protected:
  void showPlayer(const ShowRuxPlayer& data);
  void fillTeam(Node& panel, const RuxTeam& team, bool waits);
};
class RuxFightFinalPlayInfoMediator : public RuxPlayInfoMediator {
 public:
  using RuxPlayInfoMediator::RuxPlayInfoMediator;
  void enterWithData(const ShowRuxPlayer& data);
};
class RuxFightFristPlayInfoMediator : public RuxPlayInfoMediator {
 public:
  using RuxPlayInfoMediator::RuxPlayInfoMediator;
  void enterWithData(const ShowRuxPlayer& data);
};

/// How many heroes it takes, and where to find the others.
class RuxFightNoHeroMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  void findHeroes();
};

/// What all boxes held, one round after the other.
class RuxFightOnekeyMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const RuxBoxes& data);
  void onTouchMaskLayer() override;

 private:
  void addRow();
  std::vector<std::pair<int, Rewards>> _rounds;
  std::size_t _shown = 0;
};

/// The fights of the last evening that are worth seeing.
class RuxFightReportMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  RuxFightSystem& _system = get<RuxFightSystem>();
};

inline HeroIcon iconOf(const RuxHero& hero) { return {hero.id, hero.quality / 10, hero.level, hero.star}; }
/// Opens somebody's card as soon as the server has told of him.
void showRuxPlayer(Actor& screen, const std::string& rid, bool final, bool today);

}  // namespace qel
