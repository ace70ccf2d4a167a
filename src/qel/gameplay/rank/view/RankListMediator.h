#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/rank/api.h"

namespace qel {

class Label;
class PagedList;

/// Base of all rankings on a full screen: the first three on the podium, the others in a list, and the player's own row
/// always visible. Derived classes say what is ranked.
class RankListMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

 protected:
  struct Ranking {
    int type = 0;
    std::string subId;
    // Text keys: the name of the ranking, and the heading above its values.
    std::string tab, value;
    int tabNumber = 1;
    // The showType for players' cards that are opened from here.
    std::string infoType = {};
  };
  void showRankings(std::string_view title, std::vector<Ranking> rankings, int selected = 1);
  const Ranking& ranking() const { return _rankings[_chosen]; }
  std::string key() const { return protocol::rank::listKey(ranking().type, ranking().subId); }

  /// The value at the end of a row, and below a name on the podium.
  virtual std::string valueOf(const BaseRankRecord& record) const;
  /// The small line below a name: the club, unless something else matters more.
  virtual std::string subtitleOf(const BaseRankRecord& record) const;
  /// The player's club, or "No Club".
  std::string clubOf(const BaseRankRecord& record) const;
  virtual void fillRow(Node& row, const BaseRankRecord& record);
  /// Whether there is a button to bow before the leader.
  virtual bool mayBow(const BaseRankRecord& first) const;
  /// Whether a bow is left for today.
  virtual bool hasBows() const;
  virtual void bow(const BaseRankRecord& first);

 private:
  void showRanking(int tab);
  void showPodium();
  /// Shows how far the ranked hero has grown, or his name where players are ranked by different ones. Hidden in
  /// rankings that are not about a hero.
  void showHero(Label& label, const BaseRankRecord& record) const;
  void askRows(int last, std::function<void(bool ok)> came);
  void showPlayer(const BaseRankRecord* record);

  RankSystem& _ranks = get<RankSystem>();
  std::vector<Ranking> _rankings;
  std::size_t _chosen = 0;
  PagedList* _list = nullptr;
};

}  // namespace qel
