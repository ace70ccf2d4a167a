#include "qel/gameplay/campwar/service/CampWarService.h"

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"

namespace qel {

/// Before the first season opens, the requests go to the trial run, whose opcodes are lower by 1000.
void CampWarService::request(int opcode, Value params, Answered answered, Waiting waiting) {
  constexpr int kTrialRun = 1000;
  DateTime opens = TimeUtil::parseDateTime(world().config().constant("GBC_OpenFirstDate").text());
  opens.hour = 5;
  const bool open = TimeUtil::localTime(opens) * 1000 <= world().serverMillis();
  send(open ? opcode : opcode - kTrialRun, std::move(params), std::move(answered), {}, waiting);
}

}  // namespace qel
