
    // Android 16 draws its navigation bar over the app. The pages end above it, as on older versions.

    @Override
    protected void load() {
        registerPlugin(NotificationSettings.class);
        super.load();
        if (android.os.Build.VERSION.SDK_INT < 36) return;
        var bar = android.view.WindowInsets.Type.navigationBars();
        var darkButtons = android.view.WindowInsetsController.APPEARANCE_LIGHT_NAVIGATION_BARS;
        getWindow().getInsetsController().setSystemBarsAppearance(darkButtons, darkButtons);
        var content = findViewById(android.R.id.content);
        content.setBackgroundColor(android.graphics.Color.WHITE);
        content.setOnApplyWindowInsetsListener((view, insets) -> {
            var covered = insets.getInsets(bar);
            view.setPadding(covered.left, 0, covered.right, covered.bottom);
            return new android.view.WindowInsets.Builder(insets).setInsets(bar, android.graphics.Insets.NONE).build();
        });
    }

    // Tells whether the user has switched off the app's notifications, also up to Android 12.

    @com.getcapacitor.annotation.CapacitorPlugin(name = "NotificationSettings")
    public static class NotificationSettings extends com.getcapacitor.Plugin {

        @com.getcapacitor.PluginMethod
        public void areEnabled(com.getcapacitor.PluginCall call) {
            var manager = androidx.core.app.NotificationManagerCompat.from(getContext());
            call.resolve(new com.getcapacitor.JSObject().put("value", manager.areNotificationsEnabled()));
        }
    }
