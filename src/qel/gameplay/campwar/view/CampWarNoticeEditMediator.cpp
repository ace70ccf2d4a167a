#include "qel/gameplay/campwar/view/CampWarNoticeEditMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/EditBox.h"
#include "legs/StringChecker.h"
#include "qel/base/AlertView.h"

namespace qel {

void CampWarNoticeEditMediator::enterWithData() {
  const Value& notice = _system.getCurrentCampWarGame().getGroupNotice();
  const auto most = world().config().constant("GB_Rules")["NoticeLetters"].asInt();
  if (const std::int64_t written = notice["createTime"].integer()) _read = written;
  auto& words = view().child<EditBox>("words");
  words.setMaxLength(most);
  words.setText(notice["notice"].text());
  keep(words.events().connect([this, most](EditBox::Event event) {
    if (event == EditBox::Event::Exceeded) showTip(text("Tips_WordNumber_Limit", Value::map({{"number", most}})));
    if (event == EditBox::Event::Forbidden) showTip(text("Common_Tip1"));
  }));
  onTap("sure_btn", [this] { send(_read); });
}

void CampWarNoticeEditMediator::send(std::int64_t createTime) {
  const std::string words = view().child<EditBox>("words").text();
  if (words.empty() || StringChecker(world()).isAllofCharForbidden(words)) return showTip(text("Input_Tip5"));
  _system.requestUpdateGroupNotice(words, createTime, bind([this](bool written) {
                                     if (written) return close();
                                     popup(kAlertView,
                                           {.title = text("CampWar_Notice_Conflict_Title"),
                                            .content = text("CampWar_Notice_Conflict_Text"),
                                            .okText = text("CampWar_Notice_Read"),
                                            .cancelText = text("CampWar_Notice_Cover"),
                                            .sureBtn = true,
                                            .cancelBtn = true,
                                            .notMaskClose = true},
                                           [this](const AlertAnswer& answer) {
                                             if (answer.response == AlertResponse::kCancel) return send(0);
                                             if (answer.response == AlertResponse::kOK) close();
                                           });
                                   }));
}

}  // namespace qel
