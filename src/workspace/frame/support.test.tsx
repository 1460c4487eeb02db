import { fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';

const openHelpChat = vi.fn();
const settings = { SUPPORT_EMAIL: 'help@x.co', HELP_CHAT_SCRIPT_URL: '' };
vi.mock('../../assistant/help-chat', () => ({ openHelpChat }));
vi.mock('../../lib/build-settings', () => settings);

const goTo = vi.spyOn(window.location, 'assign').mockImplementation(() => {});
beforeEach(() => {
  vi.clearAllMocks();
  vi.resetModules();
});

/** Clicks the help link. Returns true if the click's default action was not prevented. */
async function pressHelp(script: string) {
  settings.HELP_CHAT_SCRIPT_URL = script;
  const { helpLink } = await import('./support');
  render(<a {...helpLink}>Help</a>);
  return fireEvent.click(screen.getByRole('link', { name: 'Help' }));
}

it('is a mail to support where there is no help chat', async () => {
  expect(await pressHelp('')).toBe(true);
  expect(screen.getByRole('link').getAttribute('href')).toBe('mailto:help@x.co');
  expect(openHelpChat).not.toHaveBeenCalled();
});

it('opens the help chat, and the mail only when that fails', async () => {
  openHelpChat.mockResolvedValueOnce(undefined);
  expect(await pressHelp('https://chat.test/widget.js')).toBe(false);
  await vi.waitFor(() => expect(openHelpChat).toHaveBeenCalledOnce());
  expect(goTo).not.toHaveBeenCalled();

  openHelpChat.mockRejectedValueOnce(new Error('Could not load help chat.'));
  fireEvent.click(screen.getByRole('link'));
  await vi.waitFor(() => expect(goTo).toHaveBeenCalledWith('mailto:help@x.co'));
});
