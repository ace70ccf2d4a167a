#include "qel/gameplay/campwar/view/CampWarNoticeEditMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/AlertView.h"
#include "qel/base/widgets/InputTips.h"

namespace qel {

void CampWarNoticeEditMediator::enterWithData() {
  const Value& notice = readNotice();
  const auto most = world().config().constant("GB_Rules")["NoticeLetters"].asInt();
  auto& words = view().child<EditBox>("words");
  words.setMaxLength(most);
  words.setText(notice["notice"].text());
  refuseBadWords(*this, words, child("sure_btn"), "Input_Tip5", words.text());
  onTap("sure_btn", [this] { send(_read); });
}

const Value& CampWarNoticeEditMediator::readNotice() {
  const Value& notice = _system.getCurrentCampWarGame().getGroupNotice();
  const std::int64_t written = notice["createTime"].integer();
  _read = written ? written : -1;
  return notice;
}

void CampWarNoticeEditMediator::send(std::int64_t createTime) {
  const std::string words = view().child<EditBox>("words").text();
  _system.requestUpdateGroupNotice(words, createTime, bind([this](bool written) {
                                     if (written) return close();
                                     const Value& theirs = readNotice()["notice"];
                                     popup(kAlertView,
                                           {.title = text("CampWar_Notice_Conflict_Title"),
                                            .content = text("CampWar_Notice_Theirs", Value::map({{"notice", theirs}})),
                                            .okText = text("Common_Back"),
                                            .cancelText = text("CampWar_Notice_Cover"),
                                            .sureBtn = true,
                                            .cancelBtn = true,
                                            .notMaskClose = true},
                                           [this](const AlertAnswer& answer) {
                                             if (answer.response == AlertResponse::kCancel) send(0);
                                           });
                                   }));
}

}  // namespace qel
