/** Offers a text to the sailor as a download. */
export function saveFile(fileName: string, mediaType: string, text: string) {
  const address = URL.createObjectURL(new Blob([text], { type: mediaType }));
  const link = document.createElement('a');
  link.href = address;
  link.download = fileName;
  link.click();
  URL.revokeObjectURL(address);
}
