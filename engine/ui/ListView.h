// A scrolling list of rows, one after the other. A row may change its size or be removed at any
// time; the others then move.
#pragma once

#include "engine/ui/ScrollView.h"

class ListView : public ScrollView {
 public:
  explicit ListView(Size size = {}, Direction direction = Direction::Vertical);

  Node& push(Ref<Node> row) { return insert(std::move(row), count()); }
  Node& insert(Ref<Node> row, size_t index);
  void remove(size_t index);
  void clear();
  size_t count() const { return innerNode().getChildren().size(); }
  Node& row(size_t index) const;
  void setMargin(float points);  // between rows
  void setContentSize(Size size) override;

  // The template is removed from its parent. pushTemplateCopy() adds a copy of it as a new row.
  void setTemplate(Node& node);
  const Node* getTemplate() const { return template_.get(); }  // null if there is none
  Node& pushTemplateCopy();

  std::function<void(size_t index)> onSelect;  // called when a row is tapped

 protected:
  virtual Size sizeOfRow(const Node& row) const;
  float getMargin() const { return margin_; }
  bool isInView(const Node& row) const override;
  void arrange() override;
  void handleTap(const Touch& touch) override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  // The rows with their sizes when they were last arranged.
  struct RowLayout {
    Weak<Node> row;
    Size size;
    float startOffset;
  };
  std::vector<RowLayout> rowLayouts_;
  Ref<Node> template_;
  float margin_ = 0;
};
