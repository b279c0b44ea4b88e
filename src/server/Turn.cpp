#include "server/Turn.h"

#include "server/AccountStore.h"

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

void Turn::Store() {
  if (player.SerializeAsString() != stored) store.Save(player);
  for (const auto& [name, each] : shared) {
    const std::string bytes = each.record->SerializeAsString();
    if (bytes != each.stored) store.SaveShared(name, bytes);
  }
}
