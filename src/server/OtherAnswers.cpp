#include "server/Answers.h"

namespace {

using records::Account;

// The game waits for an answer and makes nothing of it, or an empty one says "there is none".
template <class Reply, class Request>
Reply Empty(Account&, const Request&, const World&) {
  return {};
}

messages::BonusOfferResponse NoBonusOffers(
    Account&, const messages::BonusOfferRequest&, const World&) {
  messages::BonusOfferResponse reply;
  reply.set_bonusoffers("{}");
  return reply;
}

messages::GetRankResponse AloneInLeague(Account&, const messages::GetRankRequest&, const World&) {
  messages::GetRankResponse reply;
  reply.set_ranks(R"({"you":0})");
  reply.set_place(1);
  return reply;
}

}  // namespace

std::span<const Answer> OtherAnswers() {
  using namespace messages;
  static const Answer answers[] = {
      To(Empty<messages::Ping, messages::Ping>),
      To(Empty<DisconnectResponse, messages::Disconnect>),
      To(Empty<FacebookResponse, ConnectWithFacebookRequest>),
      To(Empty<FacebookResponse, DisconnectFromFacebookRequest>),
      To(Empty<ConnectUsingGpgsResponse, ConnectUsingGpgsRequest>),
      To(Empty<ConnectUsingGameCenterResponse, ConnectUsingGameCenterRequest>),
      To(Empty<Traits12Done, Traits12Done>),
      To(Empty<EpisodeRewardsResponse, EpisodeRewardsRequest>),
      To(Empty<DailyDealNewResponse, DailyDealNewRequest>),
      To(Empty<WheelModelResponse, WheelModelRequest>),
      To(Empty<WheelRewardResponse, WheelRewardRequest>),
      To(Empty<OfferPacksResponse, OfferPacksRequest>),
      To(Empty<GetFreeOfferPAckResponse, GetFreeOfferPackRequest>),
      To(Empty<LeagueAddPointsResponse, LeagueAddPointsRequest>),
      To(Empty<TasksGraphResponse, TasksGraphRequest>),
      To(Empty<LoadStateResponse, LoadStateRequest>),
      To(NoBonusOffers),
      To(AloneInLeague),
  };
  return answers;
}
