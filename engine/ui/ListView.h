// Rows one after the other, in the direction of the list. A row may change its size or leave at any
// time; the others close up.
#pragma once

#include "engine/ui/ScrollView.h"

class ListView : public ScrollView {
 public:
  explicit ListView(Size size = {}, Direction direction = Direction::Vertical);

  Node& push(Ref<Node> row) { return insert(std::move(row), count()); }
  Node& insert(Ref<Node> row, size_t index);
  void remove(size_t index);
  void clear();
  size_t count() const { return inner().getChildren().size(); }
  Node& row(size_t index) const;
  void setMargin(float points);  // between rows
  void setContentSize(Size size) override;

  // The template makes rows; it is taken out of where the layout put it.
  void setTemplate(Node& node);
  const Node* getTemplate() const { return template_.get(); }  // null before
  Node& pushTemplate();

  std::function<void(size_t index)> onSelect;  // a tapped row

 protected:
  virtual Size roomFor(const Node& row) const;
  float getMargin() const { return margin_; }
  bool isInView(const Node& row) const override;
  void arrange() override;
  void tapped(const Touch& touch) override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  // The rows as they were when they got their places.
  struct Place {
    Weak<Node> row;
    Size room;
    float start;
  };
  std::vector<Place> places_;
  Ref<Node> template_;
  float margin_ = 0;
};
