/*
 * Plays a round as one coroutine: the key is shown in shells[0], the shells are mixed, lined up
 * and released, and the first one found in a hand is the answer. While they are mixed, the index
 * in shells is also the index of the place, so whoever moves shells must reorder the array with
 * them. Begin starts the round; Cleanup puts everything back, whether the round ends or is broken
 * off, and reads pickedKey to decide if the contents stay.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// How a game goes.
public partial class ShellGame
{
    // Seconds.
    private const float ToLine = 0.6f, Lift = 0.25f, Opening = 0.25f, Reveal = 0.5f;

    private const float Ajar = 0.35f; // of a lid

    private IEnumerator RunGameAsync()
    {
        try
        {
            // Kept by reference, because the mixing changes the index at which this shell stands.
            var key = shells[0];
            yield return ShowKey(key);
            yield return Shuffle();

            PlaySwitchSound(shells[1]);
            for (int i = 0; i < shells.Length; i++) Move(shells[i], choicePositions[i], ToLine);
            yield return Wait.Seconds(ToLine);

            // They have been held shut since ShowKey; only from here on can a hand take a lid and
            // so give an answer.
            foreach (var shell in shells) shell.StopForceClosed();
            OpeningShell picked;
            while ((picked = Array.Find(shells, static s => s.Hinge.Grabbable.IsCurrInHand)) is null) yield return null;

            // The one that was picked gets the first place, and with it the next key.
            int place = Array.IndexOf(shells, picked);
            (shells[0], shells[place]) = (picked, shells[0]);
            yield return Answer(picked, key);
            yield return GoHome();

            foreach (var shell in shells) shell.StopForceClosed();
            yield return null;
        }
        finally
        {
            // Cleanup sets gameRoutine to null before it stops the routine, so a stop that comes
            // from there does not clean up a second time.
            if (gameRoutine is not null) Cleanup(); // also for who quits: a key that is saved in its clam has been won
        }
        // A hand that never left the zone raises no new entry, so it is looked for here. After a
        // win Begin refuses, since pickedKey stays true.
        if (startGameTrigger.DetectedHandControllers.Count > 0) Begin(); // who guessed wrong still reaches for them
    }

    private IEnumerator ShowKey(OpeningShell key)
    {
        foreach (var shell in shells)
        {
            shell.ClearContents();
            shell.BeginForceClosed();
            shell.SetHoverEffect(true);
        }
        PlaySwitchSound(key);
        Move(key, gamePositions[0], ToLine);
        yield return Wait.Seconds(ToLine);
        key.SpawnContents();
        // The lid is about to open in front of the player; the lock lasts until Answer or Cleanup
        // lifts it.
        key.SetContentsLocked(true);
        yield return Wait.Seconds(0.2f);
        Turn(key, 1f, Opening);
        yield return Wait.Seconds(1f);
        // Starts at 1, as the key's shell already stands at place 0.
        for (int i = 1; i < shells.Length; i++)
        {
            Move(shells[i], gamePositions[i], ToLine);
            PlaySwitchSound(shells[i]);
        }
        yield return Wait.Seconds(1.5f);
        Turn(key, 0f, Opening);
        yield return Wait.Seconds(1f);
        key.BeginForceClosed(); // a lid that has moved by itself can be taken again
    }

    private IEnumerator Shuffle()
    {
        // The first swap takes 1 s without a pause before it; the second waits 0.55 s and takes
        // 0.88 s, the third waits about 0.30 s and takes about 0.77 s.
        float swapTime = 1f, pause = 1f, pitch = 1f;
        for (int swap = 0; swap < timesToShuffle; swap++)
        {
            if (swap > 0) yield return Wait.Seconds(pause);
            // The offset is at least 1 and less than the number of shells, so b never equals a:
            // with three shells and a = 2, offsets 1 and 2 give b = 0 and 1.
            int a = SharedRandom.Range(0, shells.Length), b = (a + SharedRandom.Range(1, shells.Length)) % shells.Length;
            PlaySwitchSound(shells[1], pitch);
            yield return Swap(a, b, swapTime);
            swapTime *= 0.88f;
            pause *= 0.55f;
            pitch *= 1.05f;
        }
        if (timesToShuffle > 0) yield return Wait.Seconds(1f);
    }

    /// <summary>One passes over the other.</summary>
    private IEnumerator Swap(int a, int b, float seconds)
    {
        var (over, under) = (shells[a].Transform, shells[b].Transform);
        // Read from the fixed places and not from the shells, so that no error adds up from swap
        // to swap.
        var (from, to) = (gamePositions[a].Position, gamePositions[b].Position);
        yield return Wait.Over(seconds, share =>
        {
            float way = CommonCurves.Ease.Evaluate(share);
            // Zero at both ends and greatest halfway: at 0.5 the sine is 1, so one shell is 0.25
            // above the straight line and the other 0.25 below, and they do not meet.
            var lift = Vector3.Up * (Lift * MathF.Sin(way * MathF.PI));
            over.Position = Vector3.Lerp(from, to, way) + lift;
            under.Position = Vector3.Lerp(to, from, way) - lift;
        });
        (over.Position, under.Position) = (to, from);
        (shells[a], shells[b]) = (shells[b], shells[a]);
    }

    private IEnumerator Answer(OpeningShell picked, OpeningShell key)
    {
        // Must be set before Cleanup runs, which empties the shells unless this is true.
        pickedKey = picked == key;
        if (pickedKey) key.SetContentsLocked(false);
        AudioManager.Instance.Play(pickedKey ? correctSound : incorrectSound, picked.Transform.Position);
        // Takes the lids from the hands; the tweens below still turn them.
        foreach (var shell in shells) shell.BeginForceClosed();
        // Whoever was wrong sees where it is, but not as if he had won it.
        Turn(key, pickedKey ? 1f : Ajar, Reveal);
        if (!pickedKey) Turn(picked, 1f, Reveal);
        yield return Wait.Seconds(2f);
    }

    private IEnumerator GoHome()
    {
        for (int i = 0; i < shells.Length; i++)
        {
            // The picked shell is at index 0 by now. After a win it stays open so that the key can
            // be taken; after a wrong guess it shuts like the rest.
            if (i > 0 || !pickedKey) Turn(shells[i], 0f, Opening);
            Move(shells[i], restingPositions[i], Reveal);
        }
        yield return Wait.Seconds(Reveal);
    }

    private static void Turn(OpeningShell shell, float to, float seconds) => shell.Hinge.TweenToNormalizedAxisValue(to, seconds);
}
