import { describe, expect, it, vi } from 'vitest';
import { StorageKeyManagerImpl } from './keys';
import { handleStorageError } from './storage-error';
import { deserializeStorageItem, serializeStorageItem, validateStorageOptions } from './storage-item';
import { createScrambler, SimpleCompression } from './transforms';

const keys = new StorageKeyManagerImpl();

describe('keys', () => {
  it('join prefix, namespace and key, and can be parsed', () => {
    expect(keys.generateKey('app.theme', 'app')).toBe('sw.app.app.theme');
    expect(keys.parseKey('sw.app.app.theme')).toEqual({ namespace: 'app', key: 'app.theme' });
    expect(keys.parseKey('sw.token')).toEqual({ key: 'token' });
    expect(() => keys.parseKey('other.token')).toThrow('Invalid key format: other.token');
  });

  it.each([
    ['a'.repeat(100), true],
    ['a'.repeat(101), false],
    ['', false],
    ['a/b', false],
    ['a:b', false],
    ['a?', false],
    ['a\tb', false],
  ])('%s is valid: %s', (key, valid) => expect(keys.validateKey(key)).toBe(valid));
});

describe('run lengths', () => {
  it.each([
    '',
    'aaab',
    '111',
    '3aab 22',
    'x\u001a\u001a7',
    '😀😀',
    serializeStorageItem({ 数: [1, 22, '333'] }),
  ])('restore %j', (text) =>
    expect(SimpleCompression.decompress(SimpleCompression.compress(text))).toBe(text),
  );
  it('write a count before a repeated character', () => {
    expect(SimpleCompression.compress('aaab')).toBe('3ab');
    expect(() => SimpleCompression.decompress('ab3')).toThrow('Decompression failed: ');
  });
});

it('scrambles only characters below 256', () => {
  const scrambler = createScrambler(() => 'a-key-of-some-words-and-1234');
  expect(scrambler.decrypt(scrambler.encrypt('abc é'))).toBe('abc é');
  expect(() => scrambler.encrypt('中')).toThrow('Encryption failed: ');
  expect(() => scrambler.decrypt('*')).toThrow('Decryption failed: ');
  expect(() => createScrambler(() => '').encrypt('abc')).toThrow('Encryption failed: ');
});

it('a record is valid up to and including its expiry', () => {
  vi.useFakeTimers({ now: 1000 });
  const text = serializeStorageItem('v', { expires: 2000 });
  vi.setSystemTime(2000);
  expect(deserializeStorageItem(text)?.value).toBe('v');
  vi.setSystemTime(2001);
  expect(deserializeStorageItem(text)).toBeNull();
});

it('validates the options of a write', () => {
  const past = Date.now() - 1000;
  expect(validateStorageOptions({ expires: new Date(past) })).toBe(false);
  expect(validateStorageOptions({ expires: past, namespace: 'chat_1-a' })).toBe(true);
  expect(validateStorageOptions({ namespace: 'a.b' })).toBe(false);
  expect(validateStorageOptions({ namespace: '' })).toBe(false);
});

it.each([
  [new DOMException('full', 'QuotaExceededError'), 'STORAGE_QUOTA_EXCEEDED'],
  [new DOMException('no', 'SecurityError'), 'STORAGE_ACCESS_DENIED'],
  [new Error('cannot encrypt'), 'ENCRYPTION_FAILED'],
  [new Error('bad cipher'), 'DECRYPTION_FAILED'],
  [undefined, 'STORAGE_CORRUPTED'],
])('%s is %s', (failure, code) => {
  const error = handleStorageError(failure, 'k');
  expect([error.code, error.key]).toEqual([code, 'k']);
  expect(handleStorageError(error)).toBe(error);
});
