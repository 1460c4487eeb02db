export const isImageFile = ({ type, name }: File) => type.startsWith('image/') || /\.(png|jpe?g|gif|webp)$/i.test(name);
export const isPdfFile = ({ type, name }: File) => type === 'application/pdf' || /\.pdf$/i.test(name);
