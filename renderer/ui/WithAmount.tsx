import "./PriceChip.css";

/** A sentence with its amount in the type of figures. */
export function WithAmount({ text, amount }: { text: string; amount: string }) {
  const at = text.indexOf(amount);
  if (at < 0) return text;
  return (
    <>
      {text.slice(0, at)}
      <span className="price">{amount}</span>
      {text.slice(at + amount.length)}
    </>
  );
}
