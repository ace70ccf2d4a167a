// Messages between client and server. What one side accepts, the other must be able to read.
#include "common/Json.h"
#include "engine/net/Url.h"
#include "fuzz/guided/Guided.h"
#include "protocol/Frame.h"
#include "support/HonestRequests.h"

namespace qel {

std::vector<std::string> seeds() {
  std::vector<std::string> all = {"https://play.example:7010/login?x=1", "http://[::1]/"};
  for (const HonestRequests* feature : HonestRequests::all())
    for (const HonestRequest& request : feature->requests) {
      // Each request makes two seeds, since tryOut reads an input both as bare JSON and as an
      // envelope: the parameters alone, and the whole message around them.
      all.emplace_back(request.params);
      const std::string content = encodeRequest({"1_1", "dev", json(request.params)});
      all.push_back(encodeEnvelope({Envelope::kRequest, 1, static_cast<std::uint32_t>(request.opcode), content}));
    }
  return all;
}

void tryOut(std::string_view input) {
  (void)parseUrl(std::string(input));
  if (const JsonResult read = parseJson(input, kMessageLimits)) {
    const std::string text = writeJson(read.value);
    const JsonResult again = parseJson(text, kMessageLimits);
    // Compares the two written texts and not the input, which may have other spaces or spellings.
    // Writing must settle at once: a second round through parser and writer changes nothing.
    require(bool(again) && writeJson(again.value) == text, "what is read can be written, and read again");
    require(bool(parseJson(writeJson(read.value, 2))), "also with line breaks");
  }
  const auto envelope = decodeEnvelope(input);
  if (!envelope) return;
  // This one is compared byte by byte, so decodeEnvelope may accept only the very form that
  // encodeEnvelope writes.
  require(encodeEnvelope(*envelope) == input, "an envelope is written as it was read");
  const auto request = decodeRequest(envelope->content);
  if (!request) return;
  // Compared by its fields, as the content may spell the same request differently from
  // encodeRequest.
  const auto again = decodeRequest(encodeRequest(*request));
  require(again && again->roleId == request->roleId && again->params == request->params, "a request can be passed on");
}

}  // namespace qel
