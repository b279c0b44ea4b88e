#include "server/Turn.h"

#include "server/AccountStore.h"
#include "server/RandomKey.h"

Turn::Turn(AccountStore& store, const GameContent& content, int64_t playerId, double now)
    : content(content),
      now(now),
      player(store.Read(playerId)),
      store(store),
      stored(player.SerializeAsString()) {}

void Turn::Push(const Message& message, Keep keep) {
  std::unique_ptr<Message> copy(message.New());
  copy->CopyFrom(message);
  pushed.push_back({std::move(copy), keep});
}

void Turn::Load(const std::string& name, std::unique_ptr<Message>& record) {
  std::string& bytes = shared[name].stored;
  bytes = store.ReadShared(name);
  if (!record->ParseFromString(bytes))
    throw std::runtime_error("What players share as \"" + name + "\" is damaged");
}

records::Account Turn::Other(int64_t playerId) const { return store.Read(playerId); }

std::string Turn::NewCredential(int64_t playerId) {
  const std::string credential = RandomKey(256);
  store.AddCredential(playerId, credential);
  return credential;
}

void Turn::Store() {
  if (player.SerializeAsString() != stored) store.Save(player);
  for (const auto& [name, each] : shared) {
    const std::string bytes = each.record->SerializeAsString();
    if (bytes != each.stored) store.SaveShared(name, bytes);
  }
}
