#pragma once

#include <set>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"
#include "qel/gameplay/ruxfight/model/RuxFight.h"

namespace qel {

/// All fights of a round, one line each. While the fights are on, each second adds a line.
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
  std::size_t shownReportCount() const;
  void fillRow(Node& cell, int row);

  RuxFightSystem& _system = get<RuxFightSystem>();
  // Seconds since the fights began.
  std::int64_t _running = 0;
  // Rounds whose fights were already asked for.
  std::set<int> _asked;
  // The fights that the table shows.
  std::vector<RuxFightReport> _reports;
};

}  // namespace qel
