#include "qel/base/Service.h"

#include "common/Json.h"
#include "common/Log.h"
#include "config/Strings.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

namespace {
// Seconds that the tip of a refusal stays longer than it takes to read. Few, since players go on meanwhile.
constexpr float kTipSeconds = 0.35f;
}  // namespace

void Service::ask(int opcode, Value params, std::function<void(const Value&)> accepted, Failed failed,
                  Waiting waiting) {
  auto answered = [accepted = std::move(accepted), failed](const Value& answer) {
    if (succeeded(answer)) {
      if (accepted) accepted(answer["data"]);
    } else if (failed) {
      failed();
    }
  };
  send(opcode, std::move(params), std::move(answered), failed, waiting);
}

void Service::send(int opcode, Value params, Answered answered, Failed failed, Waiting waiting) {
  if (params.isNull()) params = Value::map();
  auto done = [this, opcode, answered = std::move(answered), failed = std::move(failed)](GameLink::Error error,
                                                                                         std::string_view body) {
    if (error == GameLink::kNoError) return handleAnswer(opcode, body, answered, failed);
    showTip(text("REQ_FAIL", Value::map({{"err", static_cast<int>(error)}, {"req", body}})), kTipSeconds);
    if (failed) failed();
  };
  client().gameServer().doRequest(
      {opcode, std::move(params), waiting == Waiting::Shown, waiting == Waiting::Late, bind(std::move(done))});
}

void Service::tell(int op, const Value& said) { client().gameServer().tell(op, said); }

void Service::onPush(int op, Answered handler) { keep(client().gameServer().onPush(op, std::move(handler))); }

void Service::handleAnswer(int opcode, std::string_view body, const Answered& answered, const Failed& failed) {
  JsonResult decoded = parseJson(body);
  if (!decoded || !decoded.value.isMap()) {
    showTip(text("JSONC_DECODE_ERROR"), kTipSeconds);
    Log("net").error("response decode error, opcode:{}, resp:{}", opcode, body);
    if (failed) failed();
    return;
  }
  Value& answer = decoded.value;
  if (!answer.has("resCode")) answer.set("resCode", GS_SUCCESS);
  const int code = answer["resCode"].asInt();
  switch (code) {
    case GS_SUCCESS:
      client().synchronize(answer);
      break;
    case GS_VERSION_NOMATCH:
      // An alert is up already, mostly this one, because screens go on sending requests by themselves.
      if (client().alerts().top()) break;
      popup(kAlertView,
            {.title = text("VERSION_NO_MATCH_TITLE"), .content = text("VERSION_NO_MATCH_DESC"), .sureBtn = true},
            [this](const AlertAnswer&) { client().reboot(); }, {.overAll = true});
      break;
    case GS_KickOut:
    case GS_ClubBossKilled:
      // The code that has sent the request tells the player what this means.
      break;
    case GS_BATTLE_VERIFY_ERROR1:
    case GS_BATTLE_VERIFY_ERROR2:
    case GS_BATTLE_VERIFY_ERROR3:
      dispatch(EVT_BATTLE_VERIFY_FAILED, {code, answer["desc"].text()});
      break;
    default: {
      // The server may give a more exact reason than the text of the code.
      const std::string reason = answer["reason"].text();
      showTip(reason.empty() ? text(std::to_string(code)) : reason, kTipSeconds);
    }
  }
  if (answered) answered(answer);
}

}  // namespace qel
