// Single widgets: panel, picture, button, edit box.
#pragma once

#include "engine/event/Events.h"
#include "engine/render/DrawingNodes.h"
#include "engine/text/Label.h"

#include <functional>

namespace engine {

class Panel : public Node {
public:
    static RefPtr<Panel> create(Size size = {});
};

// A picture that a widget draws itself, below its children: stretched to the widget, or nine-sliced.
class WidgetPicture {
public:
    void load(const std::string& file, bool nineSlice, Rect insets); // an empty name: no picture
    void set(Node* node) { node_ = node; }
    Node* node() const { return node_; }
    Size naturalSize() const { return naturalSize_; }
    bool isEmpty() const { return !node_; }
    void draw(const Node& widget, Renderer& renderer, const Affine& transform, std::uint32_t flags) const;

private:
    RefPtr<Node> node_;
    Size naturalSize_;
};

class ImageView : public Node {
public:
    static RefPtr<ImageView> create(const std::string& file = {});
    ImageView();
    bool load(const std::string& file); // takes the picture's size; false: missing
    const std::string& file() const { return file_; }
    void setNineSlice(bool on, Rect insets = {});
    void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags) override;

private:
    std::string file_;
    WidgetPicture picture_;
};

enum class ButtonEvent { Began, Moved, Ended, Cancelled }; // ended: released inside

class Button : public Node {
public:
    using Callback = std::function<void(Button* sender, ButtonEvent event)>;
    static RefPtr<Button> create(const std::string& normal, const std::string& pressed = {},
        const std::string& disabled = {}); // an empty name is no picture
    Button();
    void load(const std::string& normal, const std::string& pressed, const std::string& disabled);
    void setNineSlice(bool on, Rect insets = {});
    void setCallback(Callback callback) { callback_ = std::move(callback); }
    void setEnabled(bool enabled) { enabled_ = enabled; }
    bool enabled() const { return enabled_; }
    void exited() override;
    void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags) override;

private:
    void tell(ButtonEvent event);
    std::string files_[3];
    WidgetPicture pictures_[3]; // normal, pressed, disabled
    bool enabled_ = true;
    bool pressed_ = false;
    Callback callback_;
};

class EditBox;

class EditDelegate : public virtual Trackable {
public:
    virtual void editBegan(EditBox*) { }
    virtual void editChanged(EditBox*, const std::string& /*text*/) { }
    virtual void editEnded(EditBox*) { }
    virtual void editReturned(EditBox*) { }
};

class EditBox : public Node {
public:
    static RefPtr<EditBox> create(Size size, Node* normal, Node* highlighted = nullptr, Node* disabled = nullptr);
    static RefPtr<EditBox> create(Size size, const std::string& normalFile);
    EditBox();
    bool initWith(Size size, Node* normal, Node* highlighted, Node* disabled);

    void setText(const std::string& text); // never calls the delegate
    const std::string& text() const { return text_; }
    const std::string& shownText() const { return label_->text(); } // hidden passwords, the caret
    void setFont(const std::string& file, float size);
    void setFontColor(Color3 color);
    void setTextVisible(bool visible) { label_->setVisible(visible); } // for who shows the text himself
    void setPlaceholder(const std::string& text);
    void setPassword(bool password);
    void setMaxLength(int characters); // 0 = free
    int maxLength() const { return maxLength_; }
    void setDelegate(EditDelegate* delegate) { delegate_ = delegate; }
    EditDelegate* delegate() const { return delegate_.get(); }
    void setEnabled(bool enabled) { enabled_ = enabled; }
    bool isEditing() const { return editing_; }
    void beginEditing();
    void endEditing();

    // What the keyboard does; headless runs call them too.
    void type(const std::string& text);
    void eraseLast();
    void pressReturn(); // editEnded, then editReturned, the text still in the box
    static EditBox* active();

    virtual bool touchBegan(const Touch& touch);
    virtual void touchMoved(const Touch& touch);
    virtual void touchEnded(const Touch& touch);
    virtual void touchCancelled(const Touch& touch);
    void exited() override;
    void draw(Renderer& renderer, const Affine& transform, std::uint32_t flags) override;

protected:
    ~EditBox() override;

private:
    void showText();
    void stopEditing();
    void typed(std::string text);
    std::string text_;
    std::string placeholder_;
    int maxLength_ = 0;
    bool password_ = false;
    bool enabled_ = true;
    bool editing_ = false;
    WeakPtr<EditDelegate> delegate_;
    bool pressed_ = false;
    WidgetPicture backgrounds_[3]; // normal, highlighted, disabled
    RefPtr<Label> label_;
    Color3 fontColor_;
    TouchListenerRef elsewhere_; // while editing: a touch outside ends it
};

} // namespace engine
