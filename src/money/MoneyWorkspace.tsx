import type { ReactNode } from 'react';
import { SectionTitle } from '../kit/SectionTitle';
import { type MoneyView, moneyOutline } from './money-outline';
import type { Directory, MoneySection } from './money-sections';
import { SectionNavLayout } from './SectionNavLayout';

type MoneyWorkspaceProps = MoneyView & {
  onPick: (tab: MoneySection, directory: Directory | null) => void;
  /** Whether one record fills the screen. The heading and the links then give way. */
  isRecordOpen: boolean;
  /** The buttons beside the heading. */
  action?: ReactNode;
  /** The screen of the current tab or directory. */
  children: ReactNode;
};

/** The frame of the Money section: its links and heading around the current screen. */
export function MoneyWorkspace({ onPick, isRecordOpen, action, children, ...view }: MoneyWorkspaceProps) {
  const { title, links, heading, subtitle } = moneyOutline(view);
  return (
    <SectionNavLayout
      title={title}
      links={links.map(({ label, on, tab, directory }) => ({ label, on, pick: () => onPick(tab, directory) }))}
      hideNav={isRecordOpen}
    >
      {!isRecordOpen && <SectionTitle title={heading} subtitle={subtitle} action={action} />}
      {children}
    </SectionNavLayout>
  );
}
