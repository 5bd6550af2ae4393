package plugins;

import androidx.core.app.NotificationManagerCompat;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;

/** Tells whether the user has switched off the app's notifications, also up to Android 12. */
@CapacitorPlugin(name = "NotificationSettings")
public class NotificationSettings extends Plugin {

    @PluginMethod
    public void areEnabled(PluginCall call) {
        var manager = NotificationManagerCompat.from(getContext());
        call.resolve(new JSObject().put("value", manager.areNotificationsEnabled()));
    }
}
