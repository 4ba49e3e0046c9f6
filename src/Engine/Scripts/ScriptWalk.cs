/*
 * Lets a script loop over a native enumerable through two native calls. Start wraps the
 * collection's enumerator in a walk and hands it to the script as a native object; Step takes that
 * walk back as its first argument and pushes the next pair, or nothing once the enumerator is
 * exhausted. The position lives in the walk, so each Start begins anew.
 */
using System.Collections;

namespace Oxnyl.Engine;

/// <summary>A script's walk over a native collection that has no numbered items: keys with values, or numbers with items.</summary>
abstract class ScriptWalk
{
    public static int Start(ScriptHost host, nint state)
    {
        var items = Crossing.ReadSelf<IEnumerable>(host, state, 1);
        var pairs = Crossing.ArgumentsOf(items.GetType(), typeof(IDictionary<,>));
        // The key and value types are known only at run time, so reflection closes the generic
        // class.
        var walk = pairs == null ? new OfItems(items) : Activator.CreateInstance(typeof(OfPairs<,>).MakeGenericType(pairs), items)!;
        host.Objects.Push(state, walk);
        return 1;
    }

    public static int Step(ScriptHost host, nint state) => Crossing.ReadSelf<ScriptWalk>(host, state, 1).PushNext(host, state) ? 2 : 0;

    protected abstract bool PushNext(ScriptHost host, nint state);

    sealed class OfItems(IEnumerable items) : ScriptWalk
    {
        readonly IEnumerator _items = items.GetEnumerator();
        /// <summary>
        /// Raised before use, so the first item gets number 0.
        /// </summary>
        long _index = -1;

        protected override bool PushNext(ScriptHost host, nint state)
        {
            if (!_items.MoveNext())
                return false;
            Lua.Push(state, ++_index);
            Crossing.PushAny(_items.Current, host, state);
            return true;
        }
    }

    sealed class OfPairs<TKey, TValue>(IEnumerable<KeyValuePair<TKey, TValue>> pairs) : ScriptWalk
    {
        readonly IEnumerator<KeyValuePair<TKey, TValue>> _pairs = pairs.GetEnumerator();

        protected override bool PushNext(ScriptHost host, nint state)
        {
            if (!_pairs.MoveNext())
                return false;
            Crossing.Convert<TKey>.Push(_pairs.Current.Key, host, state);
            Crossing.Convert<TValue>.Push(_pairs.Current.Value, host, state);
            return true;
        }
    }
}
