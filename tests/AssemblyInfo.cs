// The engine's world and the game's managers are one per process.
[assembly: Xunit.CollectionBehavior(DisableTestParallelization = true)]
