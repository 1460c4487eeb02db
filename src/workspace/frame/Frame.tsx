import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { GetTheApp } from '../../auth/banners/GetTheApp';
import { buttonClass } from '../../kit/Button';
import { focusLandmark, scrollFocusClear } from '../../kit/focus';
import { catchLostFocus } from '../../kit/lost-focus';
import { BRAND_NAME, isLocalDev } from '../../lib/build-settings';
import { useIsWide } from '../../lib/device/use-matches';
import { isRecordShown } from '../lists/shown';
import { chatOn } from '../person';
import { useWorkspace } from '../workspace';
import { BottomBar } from './BottomBar';
import { PhoneHeader, WideHeader } from './headers';
import { NavPreviewSwitch } from './NavPreviewSwitch';
import { screenTitle } from './navigation';
import { Sidebar } from './Sidebar';

/** The layout around the current screen. Only the main area scrolls, never the window. */
export function Frame({ children, banners }: { children: ReactNode; banners: ReactNode }) {
  const sidebarHidden = useWorkspace(({ device }) => device.sidebarHidden);
  // The phone's bars are left out of a wide window, where they would be drawn anew at each move without being seen.
  const isWide = useIsWide();
  const hasDetail = useWorkspace(isRecordShown);
  const nav = useWorkspace(({ place }) => place.nav);
  // The chat fills the main area, and scrolls its own panes.
  const isChat = useWorkspace((state) => state.place.nav === 'chat' && chatOn(state));
  const margin = isChat ? 'overflow-hidden' : `overflow-y-auto md:px-6 md:py-5 ${hasDetail ? '' : 'px-4 py-4'}`;
  // The end of a screen can be scrolled clear of the assistant, which an open document or conversation hides.
  const isBesideAssistant = !isChat && !(hasDetail && nav === 'documents');
  const main = useRef<HTMLElement>(null);
  // All sections share one scroll container, so a new section would inherit the previous scroll position.
  useLayoutEffect(() => {
    if (nav) main.current?.scrollTo(0, 0);
  }, [nav]);
  useEffect(() => catchLostFocus(), []);
  // The title names the browser tab and the history entry, and announces section changes to screen readers.
  const title = useWorkspace(screenTitle);
  useEffect(() => {
    document.title = `${title} · ${BRAND_NAME}`;
    return () => {
      document.title = BRAND_NAME;
    };
  }, [title]);
  return (
    <div className="flex h-dvh flex-col overflow-hidden text-ink text-sm md:bg-rail">
      <button
        type="button"
        onClick={() => main.current && focusLandmark(main.current.querySelector('h1') ?? main.current)}
        className={`${buttonClass('secondary')} fixed top-2 left-2 z-banner not-focus:-translate-y-20`}
      >
        Skip to content
      </button>
      <GetTheApp />
      <div className="flex min-h-0 flex-1">
        {!sidebarHidden && <Sidebar />}
        <div
          className={`flex min-w-0 flex-1 flex-col bg-canvas md:my-2 md:mr-2 md:overflow-hidden md:rounded-lg md:ring-1 md:ring-rail-line ${sidebarHidden ? 'md:ml-2' : ''}`}
        >
          <WideHeader />
          {!isWide && <PhoneHeader />}
          <main
            ref={main}
            // The browser does its own scrolling only after the focus event.
            onFocus={({ currentTarget }) => requestAnimationFrame(() => scrollFocusClear(currentTarget))}
            className={`relative min-h-0 flex-1 outline-none ${margin}`}
          >
            <div className={`flex flex-col ${isChat ? 'h-full' : 'min-h-full'}`}>
              <div className={`flex flex-1 flex-col ${isChat ? 'min-h-0' : ''} ${isBesideAssistant ? 'md:pb-15' : ''}`}>
                {children}
              </div>
              {/* In a narrow window, the banners leave the corner free for the assistant. */}
              <div className="contents md:max-lg:*:mr-18 md:max-lg:*:ml-0 md:max-lg:*:w-auto">{banners}</div>
            </div>
          </main>
          {isLocalDev && <NavPreviewSwitch className="bg-rail pb-2 md:hidden" />}
          {!isWide && !hasDetail && <BottomBar />}
        </div>
      </div>
    </div>
  );
}
