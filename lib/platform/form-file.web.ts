import type { LocalFile } from './form-file';

export const addFile = async (form: FormData, field: string, { uri, name, type }: LocalFile) => {
  const bytes = await (await fetch(uri)).arrayBuffer();
  form.append(field, new Blob([bytes], { type }), name);
};
