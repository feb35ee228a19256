// Finds the nodes of a layout by name, and sets their texts, pictures and click handlers. Views and
// the rows of lists derive from Parts:
//   const Value mails = data().mail.getMails();
//   fillList("ListView_mails", "Panel_item", mails, [](Row row, const Value& mail) {
//     row.setText("Text_name", mail["title"]);
//     row.click("Button_get", [id = mail["id"]] { … });
//   });
// To change something, change the record. Then fill the list again.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Value.h"
#include "engine/node/Node.h"
#include "module/public/script/utils/SoundCue.h"

class ListView;
struct Row;

class Parts {
 public:
  explicit Parts(Node& root) : root_(&root) {}

  // Finds a node by name, at any depth. If several nodes have this name, add as much of the path as
  // necessary: "Panel_wx/Text_title". Nodes in rows of a list count only if no other node matches.
  //
  // Throws if there is no such node, or more than one. The setters below log an error instead, so
  // that the rest of the screen still works.
  template <class T = Node>
  T& part(std::string_view path) const {
    if (auto* found = dynamic_cast<T*>(&find(path))) return *found;
    throw ProgramError(std::string(path) + " is a node of another type than the code expects");
  }
  std::vector<Node*> findAll(std::string_view path) const;  // every node that matches

  // The text of a label or a button. If it is wider than `maxWidth` (by default the button's own
  // width), it is squeezed, then shortened.
  void setText(std::string_view path, const Value& text, float maxWidth = 0) const;
  void setPicture(std::string_view path, std::string_view picture) const;
  void setShown(std::string_view path, bool shown) const {
    withPart(path, [&](Node& node) { node.setVisible(shown); });
  }
  void setEnabled(std::string_view path, bool enabled) const;  // if not, it is also grey

  // Calls `act` when the node is tapped. The cue is the sound for it.
  void click(std::string_view path, SoundCue cue, std::function<void()> act) const;
  void click(std::string_view path, std::function<void()> act) const {
    click(path, SoundCue::Click, std::move(act));
  }
  // Sets a check box, and calls `onChange` when the player switches it.
  void setCheckBox(std::string_view path, bool isOn, std::function<void(bool isOn)> onChange) const;
  // Uses these buttons as tabs. Calls `showTab` with the index of the first tab now, and of each
  // tab that the player chooses. The chosen button is disabled, so it shows its third picture.
  void setTabs(std::vector<std::string> buttonPaths, std::function<void(size_t tab)> showTab,
               size_t firstTabIndex = 0) const;

  // --- Lists. Each function copies a template node once for each record. The template is inside
  // the list or panel, or anywhere else in the layout. A list that is filled again keeps its scroll
  // position. If the rows have tags, it even keeps showing the same rows. ---
  using FillFunction = std::function<void(Row row, const Value& record)>;
  void fillList(std::string_view listPath, std::string_view rowPath, const Value& records,
                const FillFunction& fill) const;
  // With as many cells in a line as fit.
  void fillGrid(std::string_view listPath, std::string_view cellPath, const Value& records,
                const FillFunction& fill) const;
  // Without scrolling: centred in a panel. If necessary, in several lines and smaller.
  void fillPanel(std::string_view panelPath, std::string_view cellPath, const Value& records,
                 const FillFunction& fill, float gap = 20) const;

 protected:
  Parts() = default;  // for a view, which sets root_ when its layout is loaded
  Node* root_ = nullptr;

 private:
  Node& find(std::string_view path) const;
  template <class T = Node>
  void withPart(std::string_view path, auto update) const {
    runAndReportErrors([&] { update(part<T>(path)); });
  }
  void refillList(std::string_view listPath, std::string_view rowPath,
                  const std::function<void(ListView& list, const Node& row)>& pushRows) const;
};

// A node that can use these functions for its own children.
class PartsNode : public Node, protected Parts {
 protected:
  PartsNode() { root_ = this; }
};

// A row of a list. The functions that fill rows, such as showItem(), also work on any other node:
//   showItem(Row(part("Panel_item")), item);
struct Row : Parts {
  explicit Row(Node& node, size_t index = 0) : Parts(node), node(node), index(index) {}

  using Parts::click;
  void click(SoundCue cue, std::function<void()> act) const;  // a tap anywhere on the row
  void click(std::function<void()> act) const { click(SoundCue::Click, std::move(act)); }
  // Shows or hides the row's Image_chosen.
  void setChosen(bool chosen) const { setShown("Image_chosen", chosen); }

  Node& node;
  size_t index;  // of its record; 0 for a node that isn't in a list
};
