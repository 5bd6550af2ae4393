
    // Android 16 draws its navigation bar over the app. The pages end above it, as on older versions.

    @Override
    protected void load() {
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
