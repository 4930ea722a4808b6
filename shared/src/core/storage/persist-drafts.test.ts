import { describe, expect, it } from 'vitest';
import { createStore } from 'zustand/vanilla';
import { createListMerger, textMerger } from './merge-drafts';
import { persistDrafts, type DraftSource } from './persist-drafts';

type Entries<Entry> = Readonly<Record<string, Entry>>;
const close = () => window.dispatchEvent(new Event('pagehide'));
const settled = () => new Promise((done) => setTimeout(done));
/** Writes changes immediately. */
const save = async () => {
  close();
  await settled();
};

/** Simulates a window; all windows share the device. */
async function openWindow<Entry = string>(options: Partial<DraftSource<Entry>> = {}) {
  const store = createStore<{ entries: Entries<Entry> }>(() => ({ entries: {} }));
  const change = (name: string, entry: Entry | undefined) =>
    store.setState(({ entries: { [name]: _, ...others } }) => ({
      entries: entry === undefined ? others : { ...others, [name]: entry },
    }));
  const drafts = persistDrafts<Entry>({
    prefix: 'note_ann_',
    restore: (entries) => store.setState({ entries }),
    read: () => store.getState().entries,
    subscribe: store.subscribe,
    onRemoteChange: change,
    ...options,
  });
  await settled();
  return { ...drafts, change, entries: () => store.getState().entries };
}

const LONG = 'Łódź Światło Sp. z o.o. '.repeat(6);
it.each([
  ['7', 'sw.draft.note_ann_7'],
  [
    '12 https://li.example/in/a?b="c"*',
    'sw.draft.note_ann_12 https%3A%2F%2Fli.example%2Fin%2Fa%3Fb=%22c%22%2A',
  ],
  ['100%', 'sw.draft.note_ann_100%'],
  ['%2F', 'sw.draft.note_ann_%252F'],
  [LONG, expect.stringMatching(/^sw\.draft\.note_ann_%~[\w-]+$/)],
])('stores and removes a draft named %j', async (name, key) => {
  (await openWindow()).change(name, 'text');
  await save();
  expect(Object.keys(localStorage)).toEqual([key]);
  const next = await openWindow();
  expect(next.entries()).toEqual({ [name]: 'text' });
  expect(await next.find(name)).toBe('text');
  next.change(name, undefined);
  await save();
  expect(localStorage).toHaveLength(0);
});

it('follows another window also after having added something to its draft', async () => {
  const one = await openWindow();
  const other: typeof one = await openWindow({
    onRemoteChange: (name, entry) => other.change(name, `${entry}!`),
  });
  for (const text of ['太', '太贵']) {
    one.change('7', text);
    await save();
  }
  expect(other.entries()).toEqual({ 7: '太贵!' });
});

it('reads drafts stored by an older version, also after their expiry', async () => {
  const item = { value: { text: '太贵了' }, createdAt: 1, updatedAt: 1, type: 'local', version: '1.0.0' };
  localStorage.setItem('sw.draft.note_ann_7', JSON.stringify({ ...item, expires: Date.now() - 1000 }));
  expect((await openWindow()).entries()).toEqual({ 7: { text: '太贵了' } });
});

describe('two windows', () => {
  it('share new, changed and removed drafts', async () => {
    const [one, other] = [await openWindow(), await openWindow()];
    one.change('a', 'x');
    await save();
    expect(other.entries()).toEqual({ a: 'x' });
    other.change('a', 'xy');
    await save();
    expect(one.entries()).toEqual({ a: 'xy' });
    one.change('a', undefined);
    await save();
    expect(other.entries()).toEqual({});
  });

  it('do not delete a draft that the other has changed since', async () => {
    const options = { onRemoteChange: undefined };
    const [one, other] = [await openWindow(options), await openWindow(options)];
    one.change('a', 'x');
    await save();
    other.change('a', 'y');
    await save();
    one.change('a', undefined);
    await save();
    expect((await openWindow()).entries()).toEqual({ a: 'y' });
  });

  it('read a draft when its form opens, and write only drafts that were opened', async () => {
    const one = await openWindow();
    const forms = await openWindow({ restore: undefined, onRemoteChange: undefined });
    one.change('a', 'x');
    one.change('b', 'x');
    await save();
    one.change('a', 'newer');
    await save();
    const found = await forms.find('a');
    expect(found).toBe('newer');
    forms.change('c', 'z');
    await save();
    expect((await openWindow()).entries()).toEqual({ a: 'newer', b: 'x', c: 'z' });
    forms.change('a', found);
    forms.change('a', undefined);
    await save();
    expect((await openWindow()).entries()).toEqual({ b: 'x', c: 'z' });
  });
});

it.each([
  ['pasted as the first change', 'x and more', { a: 'x and more' }],
  ['without a difference after saving', undefined, {}],
])('stores a form that was opened with a draft: %s', async (_, entry, stored) => {
  const one = await openWindow();
  one.change('a', 'x');
  await save();
  let open: Record<string, string | undefined> = {};
  let onChange: (() => void) | undefined;
  const forms = await openWindow({
    restore: undefined,
    onRemoteChange: undefined,
    read: () => open as Record<string, string>,
    subscribe: (listener) => {
      onChange = listener;
      return close;
    },
  });
  await forms.find('a');
  open = { a: entry };
  onChange?.();
  await save();
  expect((await openWindow()).entries()).toEqual(stored);
});

it('keeps items added by another window after taking over a removal', async () => {
  interface Chosen {
    files: string[];
  }
  const open = async () => {
    const own = await openWindow<Chosen>({
      merger: createListMerger(),
      onRemoteChange: (name, there) => {
        const files = own.entries()[name]?.files ?? [];
        own.change(name, { files: files.filter((file) => there?.files.includes(file)) });
      },
    });
    const choose = (...files: string[]) => {
      own.change('a', { files });
      return save();
    };
    return { choose, files: () => own.entries()['a']?.files };
  };
  const one = await open();
  await one.choose('1', '2');
  const other = await open();
  await other.choose('1', '2', '3');
  await other.choose('2', '3');
  expect(one.files()).toEqual(['2']);
  await one.choose('2', '4');
  expect(other.files()).toEqual(['2', '3']);
});

it('writes nothing after stopping, except for the result of a pending request', async () => {
  let isSending = true;
  const former = await openWindow({ isSending: () => isSending });
  former.change('a', 'x');
  former.stop();
  const next = await openWindow();
  isSending = false;
  former.change('a', undefined);
  await settled();
  expect(next.entries()).toEqual({});
  former.change('a', 'late');
  await save();
  expect(localStorage).toHaveLength(0);
});

it.each([
  { stored: 'a', before: undefined, now: 'b', left: 'a\nb' },
  { stored: 'a\nb', before: 'b', now: 'b $& c', left: 'a\nb $& c' },
  { stored: 'a\nb', before: 'a', now: undefined, left: 'b' },
  { stored: 'a', before: 'a', now: undefined, left: undefined },
  { stored: 'a more', before: 'a', now: undefined, left: 'a more' },
  { stored: 'a', before: undefined, now: 'a and b', left: 'a and b' },
])('merges texts: $stored, $before → $now', ({ stored, before, now, left }) => {
  expect(textMerger.replace(stored, before, now)).toBe(left);
});

it('merges lists', () => {
  const { replace, contains } = createListMerger<{ files: string[] }>();
  const [one, two] = [{ files: ['one'] }, { files: ['two'] }];
  const both = { files: ['one', 'two'] };
  expect(replace(one, undefined, two)).toEqual(both);
  expect(replace(both, one, undefined)).toEqual(two);
  expect(replace(two, two, undefined)).toBeUndefined();
  expect([contains(both, one), contains(two, one)]).toEqual([true, false]);
});
