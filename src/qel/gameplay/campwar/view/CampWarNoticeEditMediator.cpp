/*
 * Lets the player edit the camp's notice and sends his words together with the createTime of the
 * notice they replace. If the request comes back as not written, the time is taken anew from the
 * game and the other notice is shown in an alert. From there the player either returns to his own
 * words or sends them again over the newer notice.
 */
#include "qel/gameplay/campwar/view/CampWarNoticeEditMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/AlertView.h"
#include "qel/base/widgets/InputTips.h"

namespace qel {

void CampWarNoticeEditMediator::enterWithData() {
  noteRead();
  const auto most = world().config().constant("GB_Rules")["NoticeLetters"].asInt();
  auto& words = view().child<EditBox>("words");
  words.setMaxLength(most);
  words.setText(_system.getCurrentCampWarGame().getGroupNotice()["notice"].text());
  refuseBadWords(*this, words, child("sure_btn"), "Input_Tip5", words.text());
  onTap("sure_btn", &CampWarNoticeEditMediator::send);
}

void CampWarNoticeEditMediator::noteRead() {
  const std::int64_t written = _system.getCurrentCampWarGame().getGroupNotice()["createTime"].integer();
  _read = written ? written : -1;
}

void CampWarNoticeEditMediator::send() {
  const std::string words = view().child<EditBox>("words").text();
  _system.requestUpdateGroupNotice(words, _read, bind([this](bool written) {
                                     if (written) return close();
                                     // This has to run before send() is called again: the second
                                     // request must carry the time of the notice shown in the
                                     // alert, not of the one the player began with.
                                     noteRead();
                                     const std::string theirs = _system.getCurrentCampWarGame().getNoticeWords();
                                     popup(kAlertView,
                                           {.title = text("CampWar_Notice_Conflict_Title"),
                                            .content = text("CampWar_Notice_Theirs", Value::map({{"notice", theirs}})),
                                            .okText = text("Common_Back"),
                                            .cancelText = text("CampWar_Notice_Cover"),
                                            .sureBtn = true,
                                            .cancelBtn = true,
                                            .notMaskClose = true},
                                           [this](const AlertAnswer& answer) {
                                             // The cancel button carries the "cover" text, so
                                             // kCancel is the answer that sends. The edit box is
                                             // still open and is read again. Any other answer
                                             // leaves the editor as it was.
                                             if (answer.response == AlertResponse::kCancel) send();
                                           });
                                   }));
}

}  // namespace qel
