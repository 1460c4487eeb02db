/*
 * Builds one newsletter issue as a complete HTML document in a string. letterOf turns the issue
 * into a list of fragments, joins them into one card, sets the card in a table at most 600 pixels
 * wide, and centres that in a table of full width. Picture addresses come from fileOf, which
 * numbers shots by their place across all features, so moving a feature or a shot renames the
 * files that follow it.
 */
import type { Issue, Shot } from './issues.ts';

/** The name of a screenshot's file. Screenshots are numbered through their issue. */
export const fileOf = ({ features }: Issue, shot: Shot) =>
  `${String(features.flatMap(([, , ...shots]) => shots).indexOf(shot) + 1).padStart(2, '0')}-${shot[0]}.png`;

/**
 * Ends without a semicolon, so a style that adds to it must begin with one. It sets no weight:
 * headings are bold by default, while the paragraph above the headline asks for it.
 */
const LABEL = 'margin:32px 0 0;font-size:11px;letter-spacing:.06em;text-transform:uppercase;color:#2746c1';

/** Mail programs know only tables and inline styles. */
const table = (style: string, cells: string, attributes = 'width="100%"') =>
  `<table role="presentation" ${attributes} cellpadding="0" cellspacing="0" style="${style}"><tr>\n${cells}\n</tr></table>`;
const box = (content: string) =>
  table('margin-top:24px;background:#f4f2f0;border-radius:8px', `<td style="padding:20px">${content}</td>`);

/** An issue as an e-mail document. Its addresses begin with `origin`, so that they also work in a mail program. */
export function letterOf(issue: Issue, origin: string) {
  const { folder, theme, headline, subtitle, introduction, features, improvements } = issue;
  const [invitation, label, path] = issue.action;
  // Reads just the first element of an entry, so features and improvements can both pass through
  // it although the rest of their tuples differs.
  const summary = (entries: [string, ...unknown[]][]) => entries.map(([name]) => name).join('; ');
  // The shot must be the very tuple held in the issue, since fileOf looks it up by identity; a
  // copy would be numbered 00. The width of 536 is the sheet's 600 less 32 of padding on both
  // sides.
  const picture = (shot: Shot) =>
    `\n<img src="${origin}/newsletters/${folder}/${fileOf(issue, shot)}" alt="${shot[1]}" width="536" height="335" style="display:block;width:100%;height:auto;margin-top:12px;border-radius:8px">`;
  // The order of the fragments matters beyond reading order: the list is opened in the fragment of
  // its heading and closed by a later one.
  const card = [
    table(
      '',
      `<td width="44"><img src="${origin}/plovrin-mark.png" alt="" width="32" height="32" style="display:block;border-radius:7px"></td>
<td style="line-height:18px"><b>Plovrin</b><br><span style="font-size:12px;color:#676970">Product newsletter</span></td>`,
    ),
    `<p style="${LABEL};font-weight:bold">${theme ? `November update · ${theme}` : 'Late October update'}</p>`,
    `<h1 style="margin:8px 0;font-size:26px;line-height:32px">${headline}</h1>`,
    `<p style="margin:0 0 24px;color:#676970">${subtitle}</p>`,
    `<p>Hello,</p>\n<p>${introduction}</p>`,
    box(
      `<b>In this update</b>
<p style="margin:8px 0 0"><b>What’s new</b> — ${summary(features)}</p>
<p style="margin:8px 0 0"><b>Improvements</b> — ${summary(improvements)}</p>`,
    ),
    `<h2 style="${LABEL}">What’s new</h2>`,
    ...features.map(
      ([title, text, ...shots]) =>
        `<h3 style="margin:24px 0 4px;font-size:17px">${title}</h3>\n<p style="margin:0">${text}</p>${shots.map(picture).join('')}`,
    ),
    `<h2 style="${LABEL}">Improvements</h2>\n<ul style="padding-left:20px">`,
    ...improvements.map(([name, line]) => `<li style="margin-top:6px"><b>${name}</b> — ${line}</li>`),
    '</ul>',
    box(
      `<p style="margin:0 0 12px">${invitation}</p>
<a href="${origin}${path}" style="display:inline-block;padding:9px 16px;border-radius:6px;background:#1c1e24;color:#fff;font-weight:bold;text-decoration:none">${label}</a>`,
    ),
    '<p style="margin:24px 0 0;font-size:13px;color:#676970">Questions? Just reply to this email — we read every message.</p>',
  ].join('\n');
  // The width attribute serves mail programs that ignore max-width, and the style lets the sheet
  // shrink on a narrow screen. The left alignment undoes the centring of the outer cell.
  const sheet = table(
    'width:100%;max-width:600px;background:#fff;border-radius:12px',
    `<td align="left" style="padding:32px;font:15px/23px Arial,sans-serif;color:#1c1e24">\n${card}\n</td>`,
    'width="600"',
  );
  // With a theme, the subtitle also stands hidden at the start of the body, where mail programs
  // look for the preview text of their message list.
  return `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Plovrin ${theme ? 'update' : 'October update'}: ${headline}</title>
</head>
<body style="margin:0;background:#f4f2f0">${theme ? `\n<div style="display:none">${subtitle}</div>` : ''}
${table('', `<td align="center" style="padding:24px 8px">${sheet}</td>`)}
</body>
</html>
`;
}
