import { afterEach, expect, it, vi } from 'vitest';
import { setCurrentOrganizationId } from '../requests/current-organization';
import { takePressedNotices } from './open-notice';

afterEach(() => vi.unstubAllGlobals());

it.each([
  [
    'of this organization within the page',
    { url: '/app/work?work=live-2', organization_id: 7 },
    '/app/work?work=live-2',
  ],
  ['that names this organization within the page', { url: '/app/work?org=7' }, '/app/work'],
  ['of another organization by a page load', { url: '/app/notifications', organization_id: 8 }, undefined],
])('a notice %s opens, and the worker hears that it is taken', (_, data, place) => {
  const worker = new EventTarget();
  vi.stubGlobal('navigator', { serviceWorker: worker });
  window.history.replaceState(null, '', '/app/money');
  setCurrentOrganizationId(7);
  const load = vi.spyOn(window.location, 'assign').mockImplementation(() => {});
  const port = { postMessage: vi.fn() };
  const press = () => worker.dispatchEvent(Object.assign(new Event('message'), { data, ports: [port] }));
  const stop = takePressedNotices();
  press();
  stop();
  press();
  expect(port.postMessage).toHaveBeenCalledOnce();
  expect(window.location.pathname + window.location.search).toBe(place ?? '/app/money');
  expect(load.mock.calls.map(([address]) => String(address).replace(/^.*\/\/[^/]+/, ''))).toEqual(
    place ? [] : ['/app/notifications?org=8'],
  );
  load.mockRestore();
});
