#include "qel/gameplay/campwar/view/CampWarNoticeEditMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/AlertView.h"
#include "qel/base/widgets/InputTips.h"

namespace qel {

void CampWarNoticeEditMediator::enterWithData() {
  const Value& notice = _system.getCurrentCampWarGame().getGroupNotice();
  const auto most = world().config().constant("GB_Rules")["NoticeLetters"].asInt();
  if (const std::int64_t written = notice["createTime"].integer()) _read = written;
  auto& words = view().child<EditBox>("words");
  words.setMaxLength(most);
  words.setText(notice["notice"].text());
  refuseBadWords(*this, words, child("sure_btn"), "Input_Tip5", words.text());
  onTap("sure_btn", [this] { send(_read); });
}

void CampWarNoticeEditMediator::send(std::int64_t createTime) {
  const std::string words = view().child<EditBox>("words").text();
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
