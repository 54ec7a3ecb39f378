namespace Tidewick.Tests;

public class SharpnessTests
{
    [Theory] // milliseconds a frame, frames, how sharp it is then
    [InlineData(16, 300, 1f)]
    [InlineData(60, 30, 0.9f)]
    [InlineData(60, 3000, 0.6f)]
    [InlineData(30, 3000, 1f)] // slow, but steady: nothing to gain
    public void SlowFramesCostPixels(float milliseconds, int frames, float sharp)
    {
        var sharpness = new Sharpness();
        for (int i = 0; i < frames; i++) sharpness.Watch(milliseconds / 1000);
        Assert.Equal(sharp, sharpness.Now, 3);

        for (int i = 0; i < 300; i++) sharpness.Watch(0.016f);
        Assert.Equal(1f, sharpness.Now, 3);
    }

    [Theory] // lines of the window, and of the picture in it
    [InlineData(1080, 648)]
    [InlineData(540, 400)]
    [InlineData(360, 360)]
    public void WhatIsWrittenCanStillBeRead(int window, float picture)
    {
        var sharpness = new Sharpness();
        for (int i = 0; i < 3000; i++) sharpness.Watch(0.1f);
        Assert.Equal(picture, sharpness.In(window) * window, 0.1f);
    }
}
