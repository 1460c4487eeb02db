/*
 * Draws the settings list and the current section next to each other and keeps both in the page;
 * on narrow screens a class hides one of them. Which one shows, and what the body holds, comes
 * from `place` in the workspace store, and the buttons change `place` through `go`. The rest of
 * the component looks after keyboard focus, since each of these changes can hide or remove the
 * button that was just pressed.
 */
import { Suspense, useEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { LinkButton } from '../../../kit/Button';
import { focusLandmark, isFocusLost } from '../../../kit/focus';
import { ArrowLeftIcon } from '../../../kit/icons';
import { late } from '../../../kit/late';
import { SectionTitle } from '../../../kit/SectionTitle';
import { LoadingState } from '../../../kit/states';
import type { SettingsSection } from '../../../settings/settings-sections';
import { navigationShell } from '../../person';
import { go } from '../../place/go';
import { visibleSections } from '../../place/path';
import { openSettingsSection } from '../../place/steps';
import { useHandle, useWorkspace } from '../../workspace';
import { CurrentSection } from './CurrentSection';

/**
 * Loaded by dynamic import, so the first rendering may have to wait; the Suspense boundary around
 * it shows the loading label until then.
 */
const OpenApprovalRule = late(async () => (await import('./OpenApprovalRule')).OpenApprovalRule);

/** The list of settings sections beside the current section. Narrow screens show one or the other. */
export function SettingsArea() {
  const w = useHandle();
  const section = useWorkspace(({ place }) => place.settingsSection);
  const showsList = useWorkspace(({ place }) => place.settingsList);
  const showsRule = useWorkspace(({ place }) => place.settingsPanel === 'approval-rule');
  const isVendor = useWorkspace((state) => navigationShell(state) === 'vendor');
  // A vendor gets this one entry instead of `visibleSections()`. `section` can hold a name that is
  // not in the list, and then no button is marked as current.
  const sections: SettingsSection[] = isVendor ? ['Payment methods'] : visibleSections();
  const list = useRef<HTMLUListElement>(null);
  const back = useRef<HTMLButtonElement>(null);
  const body = useRef<HTMLDivElement>(null);
  // A button in the body that opens a rule or another section goes away, so the body takes over its focus.
  const view = `${section} ${showsRule}`;
  // Holds the view of the previous effect run. It starts equal to `view`, so the first rendering
  // never moves the focus.
  const lastView = useRef(view);
  useEffect(() => {
    const focused = document.activeElement;
    // A focused button inside a hidden part can still be `activeElement`, so its visibility is
    // checked too. Where `checkVisibility` does not exist, the result is undefined rather than
    // false, and `isFocusLost` decides alone.
    const isLost = isFocusLost() || focused?.checkVisibility?.() === false;
    // Opening the rule from Approvals turns "Approvals false" into "Approvals true", so the focus
    // moves if it was lost. Focus that is still on a visible element stays there.
    if (lastView.current !== view && isLost && body.current) focusLandmark(body.current);
    lastView.current = view;
  }, [view]);
  // On narrow screens the pressed button gets hidden, so the focus moves to the back button. On wide screens the back
  // button is hidden and can't take the focus, which stays in the list.
  const choose = (name: SettingsSection) => {
    // `flushSync` makes React update the page before the next line runs. Without it the back
    // button could still be hidden, and `focus()` would do nothing.
    flushSync(() => go(w, openSettingsSection(name)));
    back.current?.focus();
  };
  const showList = () => {
    // The same order as in `choose`: the list must be visible again before one of its buttons can
    // take the focus.
    flushSync(() => go(w, { settingsList: true }));
    // Falls back to the first button: a vendor's list has no entry for My Account.
    const buttons = [...(list.current?.querySelectorAll('button') ?? [])];
    // `ariaCurrent` reflects the attribute: "page" on the current button and null on the others,
    // where undefined leaves the attribute out. With no buttons at all, nothing is focused.
    (buttons.find((button) => button.ariaCurrent) ?? buttons[0])?.focus();
  };
  return (
    <div className="lg:flex lg:gap-8">
      <nav
        aria-label="Settings sections"
        className={`shrink-0 lg:sticky lg:top-0 lg:w-44 lg:self-start low:static ${showsList ? '' : 'max-lg:hidden'}`}
      >
        <p className="caps px-2.5 pb-2 text-ink-3 max-lg:hidden">Settings</p>
        <div className="lg:hidden">
          <SectionTitle
            title="Settings"
            subtitle="Organization, users, and how Plovrin is set up."
            hideSubtitleOnMobile={false}
          />
        </div>
        <ul
          ref={list}
          className="max-lg:mt-4 max-lg:divide-y max-lg:divide-line max-lg:rounded-lg max-lg:border max-lg:border-line max-lg:bg-panel lg:space-y-0.5"
        >
          {sections.map((name) => (
            <li key={name}>
              <button
                type="button"
                aria-current={name === section ? 'page' : undefined}
                onClick={() => choose(name)}
                className={`-outline-offset-2 flex w-full items-center justify-between rounded-md px-2.5 text-left text-sm max-lg:h-11 max-lg:px-4 lg:h-8 ${name === section ? 'lg:bg-invert lg:font-medium lg:text-on-invert' : 'text-ink-2 hover:bg-press hover:text-ink max-lg:text-ink'}`}
              >
                {name}
                <span aria-hidden="true" className="text-ink-3 lg:hidden">
                  ›
                </span>
              </button>
            </li>
          ))}
        </ul>
      </nav>
      <div ref={body} className={`min-w-0 flex-1 outline-none ${showsList ? 'max-lg:hidden' : ''}`}>
        <LinkButton
          ref={back}
          className={`tap mb-3 items-center gap-1.5 text-sm lg:hidden ${showsRule ? 'hidden' : 'inline-flex'}`}
          onClick={showList}
        >
          <ArrowLeftIcon size={14} />
          Settings
        </LinkButton>
        {showsRule ? (
          <Suspense fallback={<LoadingState label="Loading the approval rule…" />}>
            <OpenApprovalRule />
          </Suspense>
        ) : (
          <CurrentSection section={section} />
        )}
      </div>
    </div>
  );
}
