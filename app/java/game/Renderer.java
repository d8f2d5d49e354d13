package game;

/** The way into the native core. */
public class Renderer {
    public static native void nativeInit();

    /** Texts may be null. */
    public static native void nativeSendEvent(int event, String text1, String text2, String text3, int value);
}
