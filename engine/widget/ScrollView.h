// Content larger than its window, and lists built from cells on demand.
#pragma once

#include "engine/event/Events.h"
#include "engine/scene/Layer.h"

#include <functional>
#include <map>
#include <vector>

namespace engine {

enum class ScrollDirection { None = -1, Horizontal = 0, Vertical = 1, Both = 2 };

class ScrollView : public Layer {
public:
    static RefPtr<ScrollView> create(Size viewSize);
    ScrollView();

    using Node::add;
    void add(Node* child, int z) override; // to the moving content
    void removeAll(bool cleanup = true) override;
    Node* childByTag(int tag) const override;
    Node* childNamed(const std::string& name) const override;
    Node* content() const { return content_; }
    void setContentSize(Size size) override { setViewSize(size); }
    virtual void setViewSize(Size size);
    Size viewSize() const { return viewSize_; }
    virtual void setScrollSize(Size size); // of the content
    Size scrollSize() const;
    void setOffset(Point offset); // exactly, even outside the range
    void setOffset(Point offset, float seconds); // scrolls there
    Point offset() const;
    virtual Point minOffset() const; // view - content
    virtual Point maxOffset() const { return {}; }
    virtual void setDirection(ScrollDirection direction) { direction_ = direction; }
    ScrollDirection direction() const { return direction_; }
    void setBounce(bool bounce) { bounce_ = bounce; }
    bool bounce() const { return bounce_; }
    void setTouchEnabled(bool enabled);
    bool touchEnabled() const { return touchEnabled_; }
    bool isDragging() const { return dragging_; }
    Rect viewRect() const; // in world space, cut by enclosing views
    static bool isShownAt(const Node* node, Point world); // inside every enclosing scrolling view
    static bool isHit(const Node* node, const Touch& touch); // where the node can be seen

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;
    void touchCancelled(const Touch& touch) override;
    void exited() override;
    void drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags) override;

protected:
    ~ScrollView() override;
    virtual void scrolled() { } // on every change of the offset
    virtual bool startsAtTop() const { return false; } // where content lies that is smaller than the view
    Point inRange(Point offset) const;

    RefPtr<Node> content_;
    Size viewSize_;
    ScrollDirection direction_ = ScrollDirection::Both;
    bool bounce_ = true;
    bool touchEnabled_ = true;
    bool dragging_ = false;

private:
    bool scrollsAlong(ScrollDirection axis) const;
    void dragBy(Point delta);
    void letGo();
    void advance(float dt);
    struct Motion;
    std::unique_ptr<Motion> motion_;
};

class TableView;

class TableCell : public Node {
public:
    static RefPtr<TableCell> create() { return make<TableCell>(); }
    int index() const { return index_; }

private:
    friend class TableView;
    int index_ = -1;
};

class TableSource : public virtual Trackable {
public:
    virtual int cellCount(TableView* view) = 0;
    virtual Size cellSize(TableView* view, int index) = 0;
    virtual RefPtr<TableCell> cellAt(TableView* view, int index) = 0;
};

class TableDelegate : public virtual Trackable {
public:
    virtual void cellTouched(TableView*, TableCell*) { }
    virtual void cellPressed(TableView*, TableCell*) { }
    virtual void cellReleased(TableView*, TableCell*) { }
    virtual void didScroll(ScrollView*) { }
    virtual void didZoom(ScrollView*) { }
};

enum class FillOrder { TopDown, BottomUp }; // index 0 on top, or at the bottom

class TableView : public ScrollView {
public:
    static RefPtr<TableView> create(TableSource* source, Size viewSize); // lays out at once
    virtual bool initWith(TableSource* source, Size viewSize);
    void setSource(TableSource* source) { source_ = source; }
    TableSource* source() const { return source_.get(); }
    void setDelegate(TableDelegate* delegate) { delegate_ = delegate; }
    TableDelegate* delegate() const { return delegate_.get(); }
    void setFillOrder(FillOrder order);
    FillOrder fillOrder() const { return order_; }
    void setDirection(ScrollDirection direction) override;
    void setViewSize(Size size) override;

    void reload(); // new cells, first row
    void reloadKeepingOffset(); // new cells, as far from the first row as before
    RefPtr<TableCell> dequeue(); // a used cell with its old children, or null
    TableCell* cell(int index) const;
    std::vector<TableCell*> cells() const; // the live ones, by index

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;
    void touchCancelled(const Touch& touch) override;
    void exited() override;

protected:
    void scrolled() override; // the base places cells and tells the delegate
    bool startsAtTop() const override { return order_ == FillOrder::TopDown; }

private:
    bool isHorizontal() const { return direction_ == ScrollDirection::Horizontal; }
    Point firstRow() const;
    void layOut();
    void retire(TableCell* cell);
    void placeCells();
    void placeCell(int index);
    Point positionOf(int index) const;
    int indexAt(float along) const; // the row that a place falls into
    void release(bool touched);
    WeakPtr<TableSource> source_;
    WeakPtr<TableDelegate> delegate_;
    FillOrder order_ = FillOrder::TopDown;
    std::vector<float> edges_{0}; // where each cell begins, counted from the first row, and the end
    std::map<int, RefPtr<TableCell>> live_;
    std::vector<RefPtr<TableCell>> free_;
    RefPtr<TableCell> pressed_;
};

// A column of widgets that scrolls; the size of the inside is set later.
class ScrollPanel : public ScrollView {
public:
    static RefPtr<ScrollPanel> create(Size viewSize = {});
    ScrollPanel();
    void setViewSize(Size size) override;
    void setScrollSize(Size size) override; // at least the window; shows the top again
    void setInnerSize(Size size) { setScrollSize(size); }
    Node* inner() const { return content_; }
    void scrollToTop(float seconds = 0);

protected:
    bool startsAtTop() const override { return true; }

private:
    Size innerSize_; // as asked for
};

class PageView : public Node {
public:
    using Turned = std::function<void(PageView* sender)>;
    static RefPtr<PageView> create(Size size = {});
    PageView();
    void addPage(Node* page);
    void insertPage(Node* page, int index);
    void removeAllPages();
    void removeAll(bool cleanup = true) override;
    void removePage(int index);
    Node* page(int index) const;
    int pageCount() const { return static_cast<int>(pages_.size()); }
    int currentPage() const { return current_; }
    void scrollTo(int index, float seconds = 0.3f); // 0 = at once
    void movePages(float dx);
    void setTurned(Turned turned) { turned_ = std::move(turned); } // comes in a frame's update
    void setTouchEnabled(bool enabled);
    bool touchEnabled() const { return touchEnabled_; }
    void setContentSize(Size size) override;

    virtual bool touchBegan(const Touch& touch);
    virtual void touchMoved(const Touch& touch);
    virtual void touchEnded(const Touch& touch);
    virtual void touchCancelled(const Touch& touch);
    void exited() override;
    void drawTree(Renderer& renderer, const Affine& parentTransform, std::uint32_t flags) override;

protected:
    ~PageView() override;
    virtual void dragPages(const Touch& touch);
    virtual void releasePages(const Touch& touch);
    const std::vector<RefPtr<Node>>& pages() const { return pages_; }

private:
    void placePages(float currentX);
    void glide(float dt);
    std::vector<RefPtr<Node>> pages_;
    int current_ = 0;
    int touchId_ = -1;
    float from_ = 0; // where the current page was when it began to glide to its place
    float elapsed_ = 0;
    float seconds_ = 0;
    bool touchEnabled_ = true;
    Turned turned_;
};

} // namespace engine
