// The nodes of a layout by their names, and what screens do to them all day. A view has its parts,
// and so has each row that was made from a template.
//   fillList("ListView_mails", "Panel_item", data().mail.getMails(), [](Row row, const Value& mail)
//   {
//     row.setText("Text_name", mail["title"]);
//     row.click("Button_get", [id = mail["id"]] { … });
//   });
// Who changes something changes the record, and fills again.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Value.h"
#include "engine/scene/Node.h"
#include "module/public/script/utils/Cue.h"

class ListView;
struct Row;

class Parts {
 public:
  explicit Parts(Node& root) : root_(&root) {}

  // A node by its name, however deep it lies. Of several with one name a path picks one, with as
  // much of the way as it takes: "Panel_wx/Text_title". Rows of lists keep their names to
  // themselves. One that is missing, or not the only one, throws and says so. What follows does
  // without it: the log has an error, and the rest of the screen works.
  template <class T = Node>
  T& part(std::string_view path) const {
    if (auto* found = dynamic_cast<T*>(&find(path))) return *found;
    throw ProgramError(std::string(path) + " is of another kind");
  }
  std::vector<Node*> all(std::string_view path) const;  // as many as there are

  // Of a label or a button. What gets too wide for the room it is given is squeezed, and cut.
  void setText(std::string_view path, const Value& text, float room = 0) const;
  void setPicture(std::string_view path, std::string_view picture) const;
  void setShown(std::string_view path, bool shown) const {
    with(path, [&](Node& node) { node.setVisible(shown); });
  }
  void setEnabled(std::string_view path, bool enabled) const;  // one that is not is grey, too

  // A tap on any node, with the sound it makes.
  void click(std::string_view path, Cue cue, std::function<void()> act) const;
  void click(std::string_view path, std::function<void()> act) const {
    click(path, Cue::Click, std::move(act));
  }
  // A check box that shows one thing or the other, such as a switch.
  void toggle(std::string_view path, bool on, std::function<void(bool on)> changed) const;
  // One of the buttons is chosen and shows its third picture; "show" hears which, from the start.
  void tabs(std::vector<std::string> buttons, std::function<void(size_t tab)> show,
            size_t first = 0) const;

  // --- One copy of the template for each record. The template lies in what is filled, or elsewhere
  // in the layout. Filled again, a list keeps its place, and rows with tags stay in sight. ---
  using Fill = std::function<void(Row row, const Value& record)>;
  void fillList(std::string_view list, std::string_view row, const Value& records,
                const Fill& fill) const;
  // As many beside each other as there is room for.
  void fillGrid(std::string_view list, std::string_view cell, const Value& records,
                const Fill& fill) const;
  // Without scrolling: in the middle of a panel, in several lines and smaller if need be.
  void fillPanel(std::string_view panel, std::string_view cell, const Value& records,
                 const Fill& fill, float gap = 20) const;

 protected:
  Parts() = default;  // for a view, until its layout is there
  Node* root_ = nullptr;

 private:
  Node& find(std::string_view path) const;
  template <class T = Node>
  void with(std::string_view path, auto use) const {
    guarded([&] { use(part<T>(path)); });
  }
  void refill(std::string_view list, std::string_view row,
              const std::function<void(ListView& list, const Node& row)>& push) const;
};

// A node that finds its own parts.
class PartsNode : public Node, protected Parts {
 protected:
  PartsNode() { root_ = this; }
};

struct Row : Parts {
  Row(Node& node, size_t index) : Parts(node), node(node), index(index) {}

  using Parts::click;
  void click(Cue cue, std::function<void()> act) const;  // a tap anywhere on the row
  void click(std::function<void()> act) const { click(Cue::Click, std::move(act)); }
  // The chosen one shows its Image_chosen.
  void setChosen(bool chosen) const { setShown("Image_chosen", chosen); }

  Node& node;
  size_t index;  // of its record
};
