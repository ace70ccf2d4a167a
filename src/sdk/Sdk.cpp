/*
 * Forwards calls to the publisher's channel and copes with functions that it lacks.
 */
#include "sdk/Sdk.h"

namespace qel {

void Sdk::logOut() {
  _openId.clear();
  call(_channel.logOut);
}

void Sdk::report(const Value& report) const {
  if (_channel.report) _channel.report(report);
}

void Sdk::onShare(const SdkShareEnd& end) const {
  if (_shareHandler) _shareHandler(end);
  dispatch(EVT_SHARE, end);
}

void Sdk::share(const SdkShare& post) const {
  if (_channel.share) return _channel.share(post);
  // Without the channel's share function the picture text serves as the share id, and the post
  // counts as shared at once.
  post.getShareIdFunc(post.picture);
  onShare({.errorCode = "shareSuccess", .shareId = post.picture, .message = {}});
}

bool Sdk::pay(const Value& order) const {
  if (_channel.pay) _channel.pay(order);
  return _channel.pay != nullptr;
}

}  // namespace qel
