/*
 * Draws the permission matrix that the roles section holds and reports each wish to change it
 * through `onFlip` and `onRemove`. It keeps no state: a press passes the role object and the
 * permission key up, and the new look arrives as another `matrix`. The table and the lists of
 * switches share the same rows, the same rule for disabling and the same remove button, so a
 * change to who may edit has to be made in both layouts. Role names serve as React keys, which
 * means that two roles in one matrix must not share a name.
 */
import { LinkButton } from '../../kit/Button';
import { ToggleRow } from '../../kit/fields/Switch';
import { TableBox } from '../../kit/list/ResponsiveList';
import { useIsWide } from '../../lib/device/use-matches';
import type { PermissionKey } from '../../state/roles';
import { EDITABLE_PERMISSION_ROWS, type MatrixRole, type PermissionMatrix } from '../../team/permission-matrix';

type MatrixGridProps = {
  matrix: PermissionMatrix;
  /**
   * When false, the grid is read-only: its cells and switches are disabled and the remove buttons
   * are absent.
   */
  mayEdit: boolean;
  isBusy: boolean;
  onFlip: (role: MatrixRole, key: PermissionKey) => void;
  onRemove: (role: MatrixRole) => void;
};

const SENSITIVE_NOTE = 'No role has it by default. Holders must use two-step verification.';
/**
 * In pixels. The table's minimum width and the style of the head cell both use it, so they must
 * change together.
 */
const FIRST_COLUMN_WIDTH = 224;
const ROLE_WIDTH = 85;
/**
 * The opaque background is needed because the role columns slide beneath this column when the
 * table is scrolled sideways.
 */
const FIRST_COLUMN = 'sticky left-0 border-r bg-panel px-4 text-left';

/** Which role holds which permission: a table on wide screens, and a list of switches for each role on narrow ones. */
export function MatrixGrid(props: MatrixGridProps) {
  return useIsWide() ? <MatrixTable {...props} /> : <RoleLists {...props} />;
}

/**
 * Gives `false` for a built-in role or a reader without the right to edit, which React renders as
 * nothing. `onRemove` gets the very object from `matrix`, and the roles section relies on that
 * identity to find it.
 */
const RemoveRole = ({ role, mayEdit, isBusy, onRemove }: MatrixGridProps & { role: MatrixRole }) =>
  mayEdit &&
  !role.isBuiltin && (
    <LinkButton
      className="tap text-xs"
      aria-label={`Remove ${role.name}`}
      disabled={isBusy}
      onClick={() => onRemove(role)}
    >
      Remove
    </LinkButton>
  );

function MatrixTable(props: MatrixGridProps) {
  const { matrix, mayEdit, isBusy, onFlip } = props;
  // Makes one cell whose button shows the present grant and whose title names the opposite action.
  // The scroll margins keep a button that is scrolled into view clear of the sticky head and first
  // column: the left one is 17rem, or 272px at a 16px root, against a column of 224px.
  function cell(role: MatrixRole, key: PermissionKey) {
    const isHeld = role.permissions.includes(key);
    return (
      <td key={role.name} className="py-1.5">
        <button
          type="button"
          title={
            mayEdit ? `${isHeld ? 'Revoke' : 'Grant'} for ${role.name}` : 'Needs the "Manage users & roles" permission'
          }
          disabled={!mayEdit || isBusy}
          onClick={() => onFlip(role, key)}
          className={`h-6 w-12 scroll-mt-16 scroll-ml-68 rounded-sm border border-transparent text-xs transition-colors enabled:hover:border-field ${isHeld ? 'bg-success-soft font-medium text-success' : 'text-ink-3'}`}
        >
          {isHeld ? 'yes' : 'no'}
        </button>
      </td>
    );
  }
  // The minimum width grows with the roles, so four of them need 224 + 4 × 85 = 564 pixels. A
  // reader who may not edit has only disabled buttons, which take no focus, so the box gets a tab
  // stop of its own for scrolling by keyboard.
  return (
    <section aria-label="Permission matrix" className="isolate -mx-4 border-line border-y">
      <TableBox minWidth={FIRST_COLUMN_WIDTH + matrix.length * ROLE_WIDTH} tabIndex={mayEdit ? undefined : 0}>
        <table className="w-full table-fixed border-separate border-spacing-0 text-center [&_:is(th,td)]:border-line [&_:is(th,td)]:border-b">
          {/* The heads stick at the window's edge, above the screen's padding. */}
          <thead className="-top-5 sticky z-sticky bg-panel">
            <tr>
              <th scope="col" style={{ width: FIRST_COLUMN_WIDTH }} className={`${FIRST_COLUMN} caps text-ink-3`}>
                Permission
              </th>
              {matrix.map((role) => (
                <th key={role.name} scope="col" className="px-1 py-2.5">
                  <span className="block font-semibold text-ink text-xs [overflow-wrap:anywhere]">{role.name}</span>
                  <RemoveRole {...props} role={role} />
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {EDITABLE_PERMISSION_ROWS.map(({ key, label }) => (
              <tr key={key}>
                <th scope="row" className={`${FIRST_COLUMN} py-1.5 font-normal text-ink`}>
                  {label}
                  {key === 'view_sensitive_documents' && (
                    <span className="block text-ink-3 text-xs">{SENSITIVE_NOTE}</span>
                  )}
                </th>
                {matrix.map((role) => cell(role, key))}
              </tr>
            ))}
          </tbody>
        </table>
      </TableBox>
    </section>
  );
}

function RoleLists(props: MatrixGridProps) {
  const { matrix, mayEdit, isBusy, onFlip } = props;
  // Each role becomes a section with all editable permissions, and a switch calls `onFlip` with
  // the same arguments as a table cell.
  return matrix.map((role) => (
    <section key={role.name} aria-label={role.name} className="-mx-4 divide-y divide-line border-line border-y">
      <div className="flex items-center justify-between gap-3 bg-sunken px-4 py-2.5">
        <h3 className="min-w-0 font-semibold text-ink [overflow-wrap:anywhere]">{role.name}</h3>
        <RemoveRole {...props} role={role} />
      </div>
      {EDITABLE_PERMISSION_ROWS.map(({ key, label }) => (
        <ToggleRow
          key={key}
          label={label}
          checked={role.permissions.includes(key)}
          disabled={!mayEdit || isBusy}
          onChange={() => onFlip(role, key)}
        />
      ))}
    </section>
  ));
}
