// What lasts until the return to the title: a record of each type, made at its first use. In such records screens leave
// what the next one is to know:
//
//   struct OpenCard { int number = 0; };                               // beside the screen that reads it
//   Session<OpenCard>().number = card.CardNo;                          // on one screen
//   const int number = std::exchange(Session<OpenCard>().number, 0);  // on the next
#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

namespace Live {
class SessionRecords {
 public:
  static SessionRecords& Current();
  template <class T> T& Get() {
    std::shared_ptr<void>& record = records_[typeid(T)];
    if (!record) record = std::make_shared<T>();
    return *static_cast<T*>(record.get());
  }

 private:
  std::unordered_map<std::type_index, std::shared_ptr<void>> records_;
};
template <class T> T& Session() { return SessionRecords::Current().Get<T>(); }
}  // namespace Live
