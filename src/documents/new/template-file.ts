/** Creates a blank one-page PDF named after a template. */
export function templateFile(templateName: string): File {
  const name = templateName.replace(/[^\p{L}\p{M}\p{N}_\s.-]/gu, '').trim() || 'Template';
  return new File([BLANK_PAGE], `${[...name].slice(0, 80).join('')}.pdf`, { type: 'application/pdf' });
}

const BLANK_PAGE = blankPage();

function blankPage(): string {
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 612 792] >>',
  ];
  let text = '%PDF-1.1\n';
  const places = objects.map((object, index) => {
    const place = text.length;
    text += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  return `${text}xref\n0 4\n0000000000 65535 f \n${places.join('')}trailer\n<< /Size 4 /Root 1 0 R >>\nstartxref\n${text.length}\n%%EOF\n`;
}
