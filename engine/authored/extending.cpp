/*
 * Merges a file with what it extends and with its parts into one tree, and keeps the result by
 * path. Find is the way in: files with objects go through MergeObject, others through MergeFields,
 * and both get their base from Inherited, which calls Find again and so climbs the chain of bases.
 * The shared _files keeps finished files and shows, by IsMerging, one that is met again while it
 * is still being made. Sources flow the same way, from a base or part into the file that uses it.
 * A mistake is noted and merging goes on.
 */
#include "authored/extending.h"

#include <algorithm>

namespace {

constexpr std::string_view PartSuffix = ".part.json";

// "props/mug.template.json" -> ".template.json"
std::string_view Suffix(std::string_view path) {
  // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole path is searched.
  // Without a dot the min keeps substr in range and the suffix is empty.
  const size_t name = path.rfind('/') + 1;
  return path.substr(std::min(path.find('.', name), path.size()));
}

bool HoldsObjects(std::string_view path) {
  return path.ends_with(".template.json") || path.ends_with(".scene.json") || path.ends_with(PartSuffix) ||
         path.find(".glb") != path.npos;
}

// One letter is missing, too many, wrong, or has changed places with its neighbour. The first letter is hardly ever
// wrong; Shelf2 is no misspelt Shelf1, and Cups are no Cup.
bool IsMisspelt(std::string_view name, std::string_view meant) {
  constexpr size_t Shortest = 5;
  if (name.size() > meant.size()) std::swap(name, meant);
  const size_t same = size_t(std::mismatch(name.begin(), name.end(), meant.begin()).first - name.begin());
  if (name.size() < Shortest || same == 0 || same == meant.size()) return false;
  // From here on both texts begin at the first difference, and `name` is the shorter one. "Lantrn"
  // and "Lantern" leave "rn" and "ern": one letter dropped, a match. "Handel" and "Handle" leave
  // "el" and "le": swapped, a match. "Shelf1" and "Shelf2" leave digits and are let pass.
  const std::string_view rest = name.substr(same), other = meant.substr(same);
  const auto isDigit = [](std::string_view text) { return !text.empty() && text[0] >= '0' && text[0] <= '9'; };
  if (isDigit(rest) || isDigit(other) || other == "s") return false;
  if (name.size() < meant.size()) return rest == other.substr(1);
  const bool isSwapped = rest.size() > 1 && rest[0] == other[1] && rest[1] == other[0];
  return rest.substr(1) == other.substr(1) || (isSwapped && rest.substr(2) == other.substr(2));
}

}  // namespace

const Node* Extending::Find(std::string_view path) {
  const std::string key(path);
  // The entry stands with IsMerging set before anything is loaded, so that Inherited can tell a
  // circle. std::map leaves its entries in place as others join, so `file` and the pointers given
  // out outlast the nested calls.
  auto [known, isNew] = _files.try_emplace(key);
  File& file = known->second;
  // A file that could not be loaded is remembered too: it gives null again without another load.
  if (!isNew) return file.Whole ? &*file.Whole : nullptr;
  file.Sources.insert(key);
  if (const std::optional<Node> own = _load(path)) {
    if (path.ends_with(".scene.json")) {
      file.Whole = *own;
      Node* objects = file.Whole->Find("objects");
      if (Node::List* list = objects ? objects->As<Node::List>() : nullptr)
        for (Node& object : *list) object = MergeObject(Node::Map(), object, key);
    } else if (HoldsObjects(path)) {
      file.Whole = MergeObject(Node::Map(), *own, key);
    } else {
      const std::optional<Node> inherited = Inherited(*own, key);
      file.Whole = MergeFields(inherited ? &*inherited : nullptr, *own, true);
      // MergeFields has copied "extends" like a field; left in, ReadFields would complain of it as
      // unknown.
      file.Whole->Remove("extends");
    }
  }
  file.IsMerging = false;
  return file.Whole ? &*file.Whole : nullptr;
}

std::optional<Node> Extending::Inherited(const Node& own, const std::string& path) {
  const Node* extends = own.Find("extends");
  if (!extends) return std::nullopt;
  if (!extends->As<std::string>()) {
    _mistakes.Add(*extends, "extends: expected the path of a file, got " + extends->Shown());
    return std::nullopt;
  }
  std::string base(extends->Text());
  // The suffix is left out in the text: "props/mug" in a scene means "props/mug.template.json",
  // while "a/iron" in "a/steel.material.json" means "a/iron.material.json".
  if (base.find(".glb") == base.npos) base += HoldsObjects(path) ? ".template.json" : Suffix(path);
  const auto known = _files.find(base);
  if (known != _files.end() && known->second.IsMerging) {
    _mistakes.Add(*extends, "extends: " + extends->Shown() + " is itself made from this file");
    return std::nullopt;
  }
  // Find must come before SourcesOf, which throws for a path that has no entry. The entry exists
  // even if the load fails, so an absent base still counts among the sources.
  const Node* whole = Find(base);
  const std::set<std::string>& sources = SourcesOf(base);
  _files.at(path).Sources.insert(sources.begin(), sources.end());
  if (!whole) {
    _mistakes.Add(*extends, "extends: there is no " + base);
    return std::nullopt;
  }
  Node inherited = *whole;
  inherited.Remove("id");
  inherited.Remove("name");
  return inherited;
}

Node Extending::MergeObject(Node merged, const Node& own, const std::string& path) {
  if (!own.As<Node::Map>()) return own;  // the reader says what is wrong with it
  // What comes from Inherited has already lost its own "extends" and "parts", so the nested call
  // just lays its entries over `merged`. Parts follow, then the own entries; the later one wins.
  if (const std::optional<Node> inherited = Inherited(own, path))
    merged = MergeObject(std::move(merged), *inherited, path);
  if (const Node* parts = own.Find("parts")) merged = MergeParts(std::move(merged), *parts, path);
  merged.SetPlace(own);
  for (const Node::Entry& entry : own.Entries()) {
    const Node* known = merged.Find(entry.Key);
    if (entry.Key == "extends" || entry.Key == "parts") continue;
    if ((entry.Key == "components" || entry.Key == "children") && entry.Value.As<Node::Map>()) {
      Node parts = known ? *known : Node(Node::Map());
      parts.SetPlace(entry.Value);
      for (const Node::Entry& part : entry.Value.Entries()) {
        const Node* old = parts.Find(part.Key);
        if (part.Value.IsNull()) {
          if (!old) _mistakes.Add(part.Value, entry.Key + ": there is no inherited \"" + part.Key + "\" to remove");
          parts.Remove(part.Key);
        } else if (entry.Key == "components") {
          parts.Set(part.Key, MergeFields(old, part.Value, true), part.Line);
        } else {
          const bool isWrittenHere = part.Value.File() == path;  // and not merged from an inherited file
          // `known` still holds the children as they were before these entries, so new siblings,
          // which join `parts`, are not compared with each other.
          if (!old && known && isWrittenHere) CheckNewChild(part, *known);
          parts.Set(part.Key, MergeObject(old ? *old : Node(Node::Map()), part.Value, path), part.Line);
        }
      }
      merged.Set(entry.Key, std::move(parts), entry.Line);
    } else if (entry.Key == "wire" && entry.Value.As<Node::List>()) {
      merged.Set(entry.Key, MergeWire(known, entry.Value), entry.Line);
    } else {
      merged.Set(entry.Key, entry.Value, entry.Line);
    }
  }
  return merged;
}

Node Extending::MergeParts(Node merged, const Node& parts, const std::string& path) {
  if (!parts.As<Node::List>()) _mistakes.Add(parts, "parts: expected a list of paths, got " + parts.Shown());
  for (const Node& part : parts.Items()) {
    const std::string key = std::string(part.Text()) + std::string(PartSuffix);
    auto [known, isNew] = _files.try_emplace(key);
    File& file = known->second;
    // A fresh entry has IsMerging set by default, so isNew has to tell it from a circle. Whole
    // stays empty for a part: its result depends on what it is merged into, so it is loaded again
    // for each use.
    if (!isNew && file.IsMerging) {
      _mistakes.Add(part, "parts: " + part.Shown() + " is itself made from this file");
      continue;
    }
    file.IsMerging = true;
    file.Sources.insert(key);
    if (const std::optional<Node> text = _load(key)) {
      merged = MergeObject(std::move(merged), *text, key);
    } else {
      _mistakes.Add(part, "parts: there is no " + key);
    }
    file.IsMerging = false;
    // This has to follow MergeObject, which adds the part's own bases and parts to its sources.
    _files.at(path).Sources.insert(file.Sources.begin(), file.Sources.end());
  }
  return merged;
}

void Extending::CheckNewChild(const Node::Entry& child, const Node& inherited) {
  if (inherited.Entries().empty() || !child.Value.As<Node::Map>() || child.Value.Find("extends")) return;
  std::string known;
  for (const Node::Entry& other : inherited.Entries()) {
    known += (known.empty() ? "" : ", ") + other.Key;
    // Asked before "components" is looked for, so a child that brings components but has a nearly
    // inherited name is told as well; "extends" alone silences it.
    if (IsMisspelt(child.Key, other.Key))
      return _mistakes.Add(child.Value, "children: is \"" + child.Key + "\" the inherited \"" + other.Key +
                                            "\"? Else it needs a name that differs more, or \"extends\"");
  }
  if (!child.Value.Find("components"))
    _mistakes.Add(child.Value, "children: there is no inherited \"" + child.Key + "\", only " + known +
                                   "; a new one needs \"extends\" or \"components\"");
}

Node Extending::MergeWire(const Node* inherited, const Node& own) {
  Node::List calls = inherited ? inherited->Items() : Node::List();
  size_t inheritedCount = calls.size();
  for (const Node& call : own.Items()) {
    const Node* target = call.Find("call");
    const Node* event = call.Find("on");
    // Just a written null together with "on" drops calls. One without "call" is kept, and ReadCall
    // complains of it.
    if (!target || !target->IsNull() || !event) {
      calls.push_back(call);
      continue;
    }
    // New calls stand behind the first inheritedCount ones and are spared, even if written before
    // the null. Inherited on A, B, A, with own a new A and then null for A: the search covers
    // three, keeps B, and leaves B and the new A.
    const auto end = calls.begin() + ptrdiff_t(inheritedCount);
    const auto kept = std::remove_if(calls.begin(), end, [&](const Node& old) {
      const Node* on = old.Find("on");
      return on && *on == *event;
    });
    if (kept == end) _mistakes.Add(*target, "wire: there is no inherited call on " + event->Shown() + " to drop");
    inheritedCount = size_t(kept - calls.begin());
    calls.erase(kept, end);
  }
  Node merged(std::move(calls));
  merged.SetPlace(own);
  return merged;
}

Node Extending::MergeFields(const Node* inherited, const Node& own, bool isComponent) {
  if (!own.As<Node::Map>()) return own;
  Node merged = inherited && inherited->As<Node::Map>() ? *inherited : Node(Node::Map());
  merged.SetPlace(own);
  for (const Node::Entry& entry : own.Entries()) {
    const bool isAppended = entry.Key.ends_with('+');
    const std::string_view key = std::string_view(entry.Key).substr(0, entry.Key.size() - isAppended);
    const Node* known = merged.Find(key);
    if (isAppended && !entry.Value.As<Node::List>())
      _mistakes.Add(entry.Value, entry.Key + ": expected a list to append, got " + entry.Value.Shown());
    // With no inherited list to append to, the entry falls through to the last branch and is set
    // under the key without its plus.
    if (isAppended && known && known->As<Node::List>()) {
      Node list = AppendTo(known->Items(), entry.Value.Items());
      list.SetPlace(entry.Value);
      merged.Set(key, std::move(list), entry.Line);
    } else if (entry.Value.IsNull() && known && !isComponent) {
      merged.Remove(key);
    } else {
      merged.Set(key, MergeValue(known, entry.Value), entry.Line);
    }
  }
  return merged;
}

Node Extending::AppendTo(Node::List items, const Node::List& own) {
  const size_t inheritedCount = items.size();
  for (const Node& item : own) {
    const Node* name = item.Find("name");
    // The end is found anew for each item, as push_back may move the storage. Appended items lie
    // beyond it, so two new ones of the same name both stay.
    const auto end = items.begin() + ptrdiff_t(inheritedCount);
    const auto namesake = std::find_if(items.begin(), end, [&](const Node& inherited) {
      const Node* known = inherited.Find("name");
      return name && known && *known == *name;
    });
    if (namesake == end) {
      items.push_back(MergeValue(nullptr, item));
    } else {
      *namesake = MergeValue(&*namesake, item);
    }
  }
  return items;
}

Node Extending::MergeValue(const Node* inherited, const Node& own) {
  if (const Node::List* list = own.As<Node::List>()) {
    Node::List items;
    // Items of a replacing list are merged with nothing, which still turns keys such as "Solvers+"
    // inside them into plain ones.
    for (const Node& item : *list) items.push_back(MergeValue(nullptr, item));
    Node merged(std::move(items));
    merged.SetPlace(own);
    return merged;
  }
  if (!own.As<Node::Map>()) return own;
  // Another class starts afresh.
  const Node* type = own.Find("type");
  const Node* oldType = inherited ? inherited->Find("type") : nullptr;
  // Own {"Radius": 2} over {"type": "Sphere", "Radius": 1} keeps the type; {"type": "Box"} over it
  // drops Radius, which another class may not have.
  return MergeFields(type && !(oldType && *oldType == *type) ? nullptr : inherited, own, false);
}
