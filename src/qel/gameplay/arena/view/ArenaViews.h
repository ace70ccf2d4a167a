#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/arena/controller/ArenaSystem.h"
#include "qel/gameplay/arena/controller/CampSystem.h"
#include "qel/gameplay/arena/keys.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"

/// The smaller screens of the arenas.
namespace qel {

struct ContestDoor;

inline constexpr View<OfArena> kArenaAwardView{"ArenaAwardView"};
inline constexpr View<> kCampChooseView{"CampChooseView"};

/// What today's score and this season's places have brought.
class ArenaAwardMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OfArena& data);
  void didFinishLaunching() override;

 private:
  void showTab(int tab);
  void showHead();
  void showKeyPoints(bool byScore);
  void fillCell(Node& cell, int row);
  void onClickGetReward(int row);
  /// What waits, or else what comes next.
  int rowToSee() const;
  void refresh();
  ArenaSystem& arena() const { return placesArena(client(), _type); }

  ArenaSystemType _type = ArenaSystemType::kArena;
  ArenaRewardType _tab = ArenaRewardType::kScore;
  std::vector<ArenaRewardEntry> _entries;
};

/// The player's last fights, and the best of today: to be watched, shown and avenged.
class ArenaReportMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OfArena& data);

 private:
  void ask();
  void showTab(int tab);
  void fillCell(Node& cell, int row);
  void fillOwn(Node& cell, const ArenaReport& report);
  void fillGreat(Node& cell, const ArenaReport& report);
  Node& showHead(Node& place, const ArenaReport::Side& side);
  AnyArena& arena() const { return arenaOf(client(), _type); }

  ArenaSystemType _type = ArenaSystemType::kArena;
  /// A row of the list: a report, or the day that those above it are of.
  struct Row {
    std::size_t report = 0;
    bool day = false;
  };
  ArenaReport& at(int row) { return _lists[_tab - 1][_rows[static_cast<std::size_t>(row - 1)].report]; }

  std::vector<ArenaReport> _lists[2];
  std::vector<Row> _rows;
  int _tab = 1;
};

/// One more try, or five at once; for Prisms, or for tickets as long as there are some.
class ArenaBuyTimeTipMediator : public AnsweringPopup<ArenaTimesChosen> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const BuyArenaTimes& data);

 private:
  void choose(int times, int diamonds);
  bool _useTicket = false;
};

/// Whose puppet stands for the player in an arena, and what it says.
class ArenaChangeImageMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ChooseArenaImage& data);

 private:
  void onClickHeadIcon(int row);
  void onClickWords();
  void showWords();
  ArenaSystemType _type = ArenaSystemType::kArena;
  std::vector<LookChoice> _heads;
};

/// Edits some words, and hands them back to whoever asked.
class ArenaManifestoTipMediator : public AnsweringPopup<DeclarationEdited> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const EditDeclaration& data);
};

/// All contests, a door each. What happens now has the golden one.
class ArenaEntranceMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;

 private:
  void showDoors();
  void askDoors();
  void tellStates();
  const ContestDoor* goldenDoor() const;
  void fillDoor(Node& node, const ContestDoor& door, bool open);

  const ContestDoor* _golden = nullptr;
};

/// The four camps, with the smallest one recommended.
class CampChooseMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void showCamps(const std::vector<CampSystem::Camp>& camps, const std::string& recommended);
  void choose(const std::string& camp);
};

}  // namespace qel
