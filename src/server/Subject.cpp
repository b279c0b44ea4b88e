#include "server/Subject.h"

std::span<const Subject* const> AllSubjects() {
  using namespace subjects;
  static const Subject* const all[] = {&start, &balances, &levels, &story, &watering, &gifts,
      &dailyDeal, &wheel, &shop, &offers, &leagues, &missions, &surveys, &signIn, &partnerSurvey};
  return all;
}
