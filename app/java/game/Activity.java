package game;

/** The app's face to the native core: everything that the core asks of the device arrives here. */
public class Activity {
    public interface Listener {
        void event(int event, String text1, String text2, int number1, int number2);
    }

    public static Listener listener;

    /** Called from native code. */
    static void sendJavaEvent(String text1, String text2, int event, int number1, int number2) {
        if (listener != null)
            listener.event(event, text1, text2, number1, number2);
    }
}
