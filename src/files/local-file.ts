type Named = Pick<File, 'name' | 'type'>;

export const isImageFile = ({ type, name }: Named) =>
  type.startsWith('image/') || /\.(png|jpe?g|gif|webp)$/i.test(name);
export const isPdfFile = ({ type, name }: Named) => type === 'application/pdf' || /\.pdf$/i.test(name);
