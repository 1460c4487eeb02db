/*
 * Gives the 1099 worksheets the server's user when there is a server, and otherwise the user in
 * `data`.
 */
import { Nec1099Worksheets } from '../../../settings/tax/Nec1099Worksheets';
import { useWorkspace } from '../../workspace';

export function TaxWorksheets() {
  const person = useWorkspace(({ server, data }) => server?.me.user ?? data.user);
  const getToken = useWorkspace(({ server }) => server?.getToken);
  return <Nec1099Worksheets person={person} getToken={getToken} />;
}
