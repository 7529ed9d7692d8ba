export type LocalFile = { uri: string; name: string; type: string };

/** The phone's transport reads the file itself. */
export const addFile = async (form: FormData, field: string, file: LocalFile) =>
  form.append(field, file as unknown as Blob);
