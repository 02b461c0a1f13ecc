import { TestBed } from '@angular/core/testing';
import { StorageService } from './storage.service';

it('tells a store that fails from one that holds nothing', async () => {
  const storage = TestBed.inject(StorageService);
  await storage.setObject('list', ['north']);
  const read = vi.spyOn(Storage.prototype, 'getItem');
  const fail = () => {
    throw new Error('The store is gone');
  };
  read.mockImplementationOnce(fail);
  expect(await storage.read('list')).toEqual(['north']);
  read.mockImplementation(fail);
  await expect(storage.read('list')).rejects.toThrow();
  expect(await storage.getObject('list')).toBeNull();
  read.mockRestore();
  expect(await storage.read('other')).toBeNull();
});
