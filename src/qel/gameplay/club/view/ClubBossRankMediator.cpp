#include "qel/gameplay/club/view/ClubBossRankMediator.h"

#include <memory>
#include <string>
#include <utility>

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"

namespace qel {

using namespace protocol::club;

void ClubBossRankMediator::enterWithData(const ClubBossRank& data) {
  _data = data;
  setText("main.title", text(data.clubs ? "Club_Boss_UI34" : "Club_Boss_UI31"));
  child("main.own").setVisible(false);
  if (!data.clubs)
    view().child<TableView>("main.list.rows").onTap("", [this](int row) {
      dispatch(EVT_SHOW_PLAYER_INFO,
               {.rid = _rows[static_cast<std::size_t>(row) - 1]["rid"].text(), .showType = {}, .extraData = {}});
    });
  bindWidget<PagedList>(
      "main.list", {.ask = [this](int first, int last, PagedList::Came came) { ask(first, last, std::move(came)); },
                    .fill = [this](Node& row, int rank) { fill(row, _rows[static_cast<std::size_t>(rank) - 1]); },
                    .fillOwn = {},
                    .empty = text(data.clubs ? "ClubBoss_NotFallen" : "ClubBoss_NotYet"),
                    .perPage = 10});
}

void ClubBossRankMediator::ask(int first, int last, std::function<void(std::optional<int>)> came) {
  _system.requestRank(_data.clubs ? kPointPassRank : kDamageRank, _data.pointId, first, last,
                      bind([this, came](const Value& data) {
                        for (const Value& row : data["lb"].items()) _rows.push_back(row);
                        _own = data[_data.clubs ? "selfClub" : "pr"];
                        child("main.own").setVisible(_own.isMap());
                        if (_own.isMap()) fill(child("main.own"), _own);
                        came(static_cast<int>(_rows.size()));
                      }),
                      [came] { came({}); });
}

void ClubBossRankMediator::fill(Node& row, const Value& entry) {
  const std::int64_t rank = entry["rank"].integer(-1);
  row.child<Label>("Text_rank").setText(rank > 0 ? std::to_string(rank) : "-");
  Node& head = row.child("Panel_Icon");
  if (_data.clubs) {
    head.removeChildren();
    head.add(std::make_unique<Sprite>(Pictures::icon(entry["headImg"].view(), 54)))
        .setPosition(head.size().width / 2, head.size().height / 2);
    const std::int64_t when = entry["ts"].integer() / 1000;
    row.child<Label>("Text_name").setText(entry["clubName"].text());
    row.child<Label>("Text_out")
        .setText(when > 0 ? TimeUtil::localDate(dates::kMoment, when) : text("ClubBoss_NotFallen"));
  } else {
    get<IconFactory>().showPlayer(head, entry["headImg"].view(), entry["headFrame"].view());
    row.child<Label>("Text_name").setText(entry["nickname"].text());
    row.child<Label>("Text_out").setText(GameStyle::amountText(entry["dps"].integer()));
  }
}

}  // namespace qel
