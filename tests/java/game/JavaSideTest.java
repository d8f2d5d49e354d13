package game;

/** Sends an account name to the native side and expects it back unharmed. */
public class JavaSideTest {
    static native void openView();
    static native void tellUserName();

    static String heard = "nothing";

    public static void main(String[] arguments) {
        System.load(arguments[0]);
        Activity.listener = (event, text1, text2, number1, number2) ->
            heard = event + "|" + text1 + "|" + text2 + "|" + number1 + "|" + number2;
        Renderer.nativeInit();
        openView();

        String name = "Zo\u00eb \uD83D\uDE00 \uD55C";
        Renderer.nativeSendEvent(8, "token", "42", name, 0);
        tellUserName();
        expect("26|" + name + "||7|9");

        Renderer.nativeSendEvent(8, null, null, null, 0);
        tellUserName();
        expect("26|||7|9");

        Activity.listener = (event, text1, text2, number1, number2) -> {
            throw new IllegalStateException("expected by the test");
        };
        tellUserName();
        System.out.println("passed");
    }

    static void expect(String wanted) {
        if (!wanted.equals(heard)) {
            System.out.println("expected " + wanted + ", heard " + heard);
            System.exit(1);
        }
    }
}
