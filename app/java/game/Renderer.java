package game;

/** The way into the native core. */
public class Renderer {
    public static native void nativeInit();

    /**
     * Texts may be null. Call it on the renderer's thread only: an event acts at once, on screens that are being drawn.
     * Stores and sign-in services usually answer on another thread, so hand their answers over first.
     */
    public static native void nativeSendEvent(int event, String text1, String text2, String text3, int value);
}
