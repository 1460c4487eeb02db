import { kit } from '../kit/x';
import { auth } from '../auth/x';
import { state } from '../state/x';
import { records } from '../records/x';
import { companies } from '../companies/x';
import { workspace } from '../workspace/x';
import { pages } from '../pages/x';
import { s } from '../../stand-in/x';
