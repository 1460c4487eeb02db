import {
  BuildingIcon,
  CheckIcon,
  ClockIcon,
  Edit3Icon,
  FileTextIcon,
  ListIcon,
  MailIcon,
  UserIcon,
} from '../kit/icons';
import type { FieldType } from './signature-fields';

const FIELD_TYPE_ICONS = {
  signature: Edit3Icon,
  initial: Edit3Icon,
  date: ClockIcon,
  name: UserIcon,
  email: MailIcon,
  company: BuildingIcon,
  title: FileTextIcon,
  text: ListIcon,
  checkbox: CheckIcon,
};

export function FieldIcon({ type }: { type: FieldType }) {
  // The server may know a type that this client does not.
  const Icon = FIELD_TYPE_ICONS[type] ?? ListIcon;
  return <Icon size={14} className="shrink-0" />;
}
