#include "server/subjects/SignIn.h"

#include "server/GameContent.h"
#include "server/RandomKey.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"

// Linking an account takes three steps: the game shows who has signed in, the server says which
// account that is, and the game asks to link its own one instead, or logs in with the other.

namespace {

records::Identity& IdentityOf(Turn& turn, const std::string& id) {
  return turn.Shared<records::Identity>("identity " + id);
}

// Says nothing to a wrong code: the answer would open an account.
void FindAccount(Turn& turn, const messages::GetConnectionUsingGpgsNotification& request) {
  const records::Identity& identity = IdentityOf(turn, request.id());
  if (identity.code().empty() || identity.code() != Digest(request.auth_code())) return;

  messages::GetConnectionUsingGpgsReply reply;
  if (identity.player() != 0) {
    const bool isOwn = identity.player() == turn.player.player().id();
    const records::Account linked = turn.Other(identity.player());
    reply.set_playerid(static_cast<int32_t>(identity.player()));
    reply.set_name(linked.player().name());
    reply.set_lvl(linked.progress().levelprogress());
    reply.set_keys(linked.player().stars());
    reply.set_currency(linked.player().currency());
    reply.set_auth_id(isOwn ? turn.credential : turn.NewCredential(identity.player()));
  }
  reply.set_signature(RandomKey(128));
  turn.player.mutable_signin()->set_identity(request.id());
  turn.player.mutable_signin()->set_signature(Digest(reply.signature()));
  turn.Push(reply, Keep::Not);  // what is kept lies on the disk, and this opens an account
}

messages::ConnectUsingGpgsResponse LinkAccount(
    Turn& turn, const messages::ConnectUsingGpgsRequest& request) {
  const records::SignIn& signIn = turn.player.signin();
  if (!signIn.signature().empty() && signIn.signature() == Digest(request.signature()) &&
      signIn.identity() == request.id() && request.authid() == turn.credential) {
    IdentityOf(turn, request.id()).set_player(turn.player.player().id());
    turn.player.clear_signin();
    turn.player.set_knowssignin(true);
  }
  return {};
}

// Once, when there is something to lose.
void SuggestSignIn(Turn& turn) {
  constexpr int levels = 20;
  const bool isOffered = turn.content.model.GetInt("enable.socialplatform") == 1;
  if (!isOffered || turn.player.knowssignin() || turn.player.progress().levelprogress() < levels)
    return;

  turn.Push(messages::SocialWindowNotification());
  turn.player.set_knowssignin(true);
}

// ---- Friends. Whoever comes on an invitation brings its sender some coins.

records::Friend& FriendOf(Turn& turn, const std::string& id) {
  return turn.Shared<records::Friend>("friend " + id);
}

bool IsSwitchedOn(const Turn& turn) {
  return turn.content.model.GetInt("enable.viral.feature.button") == 1;
}

messages::FacebookResponse Connect(
    Turn& turn, const messages::ConnectWithFacebookRequest& request) {
  messages::PlayerMessage& player = *turn.player.mutable_player();
  const bool isFirst = player.facebookuserid().empty() && !request.facebookuserid().empty();
  if (!IsSwitchedOn(turn) || !isFirst) {
    turn.Push(PlayerRecord(turn.player), Keep::Not);  // a new device has added coins all the same
    return {};
  }

  player.set_facebookuserid(request.facebookuserid());
  FriendOf(turn, request.facebookuserid()).set_player(player.id());
  AddCoins(
      turn.player, turn.content.model.GetInt("facebookConnectReward"));  // the game adds it, too
  return {};
}

// He was paid for it once, so the server remembers who he is there.
messages::FacebookResponse Disconnect(const Turn&, const messages::DisconnectFromFacebookRequest&) {
  return {};
}

void ThankInviters(Turn& turn, const messages::FbRewardFriendsNotification& inviters) {
  if (!IsSwitchedOn(turn) || turn.player.hasthankedinviters()) return;
  turn.player.set_hasthankedinviters(true);

  constexpr int mostInviters = 10;
  for (int i = 0; i < std::min(inviters.id_size(), mostInviters); ++i) {
    if (inviters.id(i) == turn.player.player().facebookuserid()) continue;
    records::Friend& inviter = FriendOf(turn, inviters.id(i));
    if (inviter.player() != 0)
      inviter.set_coins(
          AddTo(inviter.coins(), turn.content.model.GetInt("facebookInviteFriendReward")));
  }
}

void TellCoins(Turn& turn) {
  const std::string& id = turn.player.player().facebookuserid();
  if (id.empty() || FriendOf(turn, id).coins() == 0) return;

  messages::FbRewardNotification news;
  news.set_reward(FriendOf(turn, id).coins());
  turn.Push(news);
}

messages::PlayerMessage ClaimCoins(Turn& turn, const messages::FbGetRewardRequest&) {
  const std::string& id = turn.player.player().facebookuserid();
  if (!id.empty()) {
    AddCoins(turn.player, FriendOf(turn, id).coins());
    FriendOf(turn, id).set_coins(0);
  }
  return PlayerRecord(turn.player);
}

}  // namespace

std::string MakeIdentity(Turn& turn, const std::string& id) {
  const std::string code = RandomKey(128);
  IdentityOf(turn, id).set_code(Digest(code));
  return code;
}

const Subject subjects::signIn = {.answers = {To(FindAccount), To(LinkAccount), To(Connect),
                                      To(Disconnect), To(ThankInviters), To(ClaimCoins)},
    .gameHasStarted = [](Turn& turn) {
      SuggestSignIn(turn);
      TellCoins(turn);
    }};
