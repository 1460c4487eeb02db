import { expect, it } from 'vitest';
import { lockOnlyOfficeViewportZoom } from './zoom-lock';

it('the page can be zoomed again only when the last editor has let go', () => {
  const viewport = Object.assign(document.createElement('meta'), { name: 'viewport', content: 'width=500' });
  document.head.append(viewport);
  const [first, second] = [lockOnlyOfficeViewportZoom(), lockOnlyOfficeViewportZoom()];
  first();
  first();
  expect(viewport.content).toContain('user-scalable=no');
  second();
  expect(viewport.content).toBe('width=500');
});
