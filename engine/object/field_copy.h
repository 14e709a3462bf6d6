#pragma once
// FieldCopy copies the described fields of a whole tree of objects at once.
//
//   FieldCopy copy;
//   copy.Pair(source, twin);              // for every object and component of the tree, all of them made already
//   copy.Fields(source, twin);            // then their fields, in the same order
//   copy.Finish();                        // AfterLoad of every value; then the copies may wake
//
// References and wired calls inside the tree point into the copy, others stay as they are. Code handlers of events are
// not copied. Assets are shared, asset references renewed.
#include <cstdint>
#include <vector>

#include "object/object.h"

class TypeInfo;

class FieldCopy {
 public:
  FieldCopy();
  ~FieldCopy();
  FieldCopy(const FieldCopy&) = delete;
  FieldCopy& operator=(const FieldCopy&) = delete;

  void Pair(const Object& source, Object& twin);
  void Fields(const Object& source, Object& twin);
  // The same where the caller knows the type and where the whole objects begin.
  void Fields(const TypeInfo& type, const void* source, void* twin);
  void Finish();

  // What stands for `target` in the copy; itself if it lies outside of the tree.
  template <class T>
  Ref<T> Renew(const Ref<T>& target) const {
    const int32_t id = target.InstanceId();
    if (id == 0) return {};
    const Twins* found = Find(id);
    if (!found) return target;
    // Both are of the same class, so the part that T is lies equally far from the Object in both.
    const auto distance = reinterpret_cast<const char*>(target.Get()) - reinterpret_cast<const char*>(found->Source);
    return Ref<T>(reinterpret_cast<T*>(reinterpret_cast<char*>(found->Copy) + distance));
  }

 private:
  struct Twins {
    int32_t Id;  // the source's
    const Object* Source;
    Object* Copy;
  };
  struct Unfinished {
    const TypeInfo* Type;
    void* Copy;
  };
  struct Memory {
    std::vector<Twins> Pairs;
    std::vector<uint32_t> Places;  // a hash table: 1 + the index of a pair; 0 is free. At most half of them are taken.
    std::vector<Unfinished> Filled;  // whose AfterLoad waits
  };
  const Twins* Find(int32_t id) const;
  void Enter(int32_t id, size_t pair);

  Memory _memory;
  static thread_local Memory s_spare;  // of the last copy: most are small and follow one another
};
