/*
 * Gives HonestRequests its sample for kGetPosters, an empty JSON object.
 */
#include "protocol/popup.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::popup;

const HonestRequests kRequests({
    {kGetPosters, "{}"},
});

}  // namespace
}  // namespace qel
