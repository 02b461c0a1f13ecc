/*
 * Puts values into the storage service, makes the browser's own `Storage` fail under it, and
 * checks what `read`, `getObject` and `getRecent` then give. The spied `getItem` belongs to
 * localStorage, so the first test counts on localforage using that driver here.
 */
import { TestBed } from '@angular/core/testing';
import { StorageService } from './storage.service';

it('tells a store that fails from one that holds nothing', async () => {
  const storage = TestBed.inject(StorageService);
  await storage.setObject('list', ['north']);
  const read = vi.spyOn(Storage.prototype, 'getItem');
  const fail = () => {
    throw new Error('The store is gone');
  };
  // One failure stays hidden: `read` drops the opened store, opens it anew and asks again. From
  // line two of this on, with lasting failure, the second attempt throws too.
  read.mockImplementationOnce(fail);
  expect(await storage.read('list')).toEqual(['north']);
  read.mockImplementation(fail);
  await expect(storage.read('list')).rejects.toThrow();
  expect(await storage.getObject('list')).toBeNull();
  read.mockRestore();
  expect(await storage.read('other')).toBeNull();
});

it('forgets what it is told to, also what lies at hand, and nothing else', async () => {
  const storage = TestBed.inject(StorageService);
  const keys = ['base_url-key', 'north-invoices', 'south-invoices'];
  for (const key of keys) await storage.setObject(key, [key]);
  const left = async () => {
    const stored = await Promise.all(keys.map((key) => storage.read(key)));
    // A missing key is undefined in memory but null in the store, hence the `?? null`.
    expect(keys.map((key) => storage.getRecent(key) ?? null)).toEqual(stored);
    return stored.flatMap((value) => value ?? []);
  };
  await storage.removeRecordsOf('north');
  expect(await left()).toEqual(['base_url-key', 'south-invoices']);
  await storage.removeStorageData();
  expect(await left()).toEqual(['base_url-key']);
});
