/*
 * Gives the request tests one well-formed example of each mailbox request.
 */
#include "protocol/mailbox.h"

#include "server/core/Mail.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::mailbox;

void prepare(PlayerData& ann) { sendMail(ann, "Mail001"); }

// Collecting one letter and collecting several name different letters, 1 and 2, so neither takes
// the goods the other asks for.
const HonestRequests kRequests(
    {
        {kAllMails, "{}"},
        {kUnreadMails, "{}"},
        {kEnterMailbox, "{}"},
        {kReadMail, R"({"mailId": 1})"},
        {kMailRewards, R"({"mailId": 1})"},
        {kAllMailRewards, R"({"mailIds": [2]})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
