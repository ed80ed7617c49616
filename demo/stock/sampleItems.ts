/** The items by category, with name, purchase price and unit. Items without a unit are counted in pieces. */
// prettier-ignore
export const CATALOGUE: Record<string, [name: string, price: number, unit?: string][]> = {
  Electrical: [
    ['LED tube 20 W', 185], ['LED bulb 9 W', 72.5], ['LED panel 18 W', 410], ['Street light 45 W', 1650],
    ['MCB 6 A', 148], ['MCB 16 A', 152], ['MCB 32 A', 189], ['RCCB 40 A', 1890], ['Contactor 25 A', 1245],
    ['Copper wire 1.5 mm²', 18.4, 'Metre'], ['Copper wire 2.5 mm²', 29.75, 'Metre'], ['Insulation tape', 12.7],
    ['Switch 6 A', 34], ['Socket 16 A', 118], ['Fan capacitor 2.5 µF', 38], ['Cable ties 200 mm', 95, 'Packet'],
  ],
  Mechanical: [
    ['V-belt B52', 340], ['V-belt A38', 215], ['Bearing 6204', 168], ['Bearing 6306', 395], ['Mechanical seal 25 mm', 880],
    ['Engine oil 15W-40', 312, 'Litre'], ['Gear oil 90', 268, 'Litre'], ['Lithium grease', 420, 'Kg'], ['Coolant', 190, 'Litre'],
    ['Diesel', 89.62, 'Litre'], ['Oil filter', 640], ['Air filter', 1480], ['Fuel filter', 525], ['Coupling spider', 145],
    ['Hex bolts M10', 210, 'Packet'], ['Welding rods', 305, 'Kg'],
  ],
  Plumbing: [
    ['Ball valve 25 mm', 465], ['Ball valve 40 mm', 985], ['Non-return valve 50 mm', 1720], ['Float valve', 380],
    ['CPVC pipe 20 mm', 68, 'Metre'], ['PVC pipe 110 mm', 245, 'Metre'], ['CPVC elbow 20 mm', 14.5], ['CPVC tee 20 mm', 19],
    ['Thread seal tape', 12.9], ['Solvent cement', 560, 'Litre'], ['Pillar tap', 690], ['Health faucet', 445],
    ['Flush valve', 1150], ['Floor trap', 130], ['Pressure gauge', 510], ['Rubber washers', 45, 'Packet'],
  ],
  Housekeeping: [
    ['Chlorine tablets', 260, 'Kg'], ['Alum', 32, 'Kg'], ['Softener salt', 11.25, 'Kg'], ['Floor cleaner', 78, 'Litre'],
    ['Glass cleaner', 96, 'Litre'], ['Hand wash', 110, 'Litre'], ['Phenyl', 42, 'Litre'], ['Bleaching powder', 36, 'Kg'],
    ['Garbage bags, large', 125, 'Packet'], ['Garbage bags, small', 60, 'Packet'], ['Mop refill', 140], ['Hard broom', 85],
    ['Soft broom', 105], ['Microfibre cloth', 40], ['Air freshener', 135], ['Bucket 15 l', 160],
  ],
  Safety: [
    ['Safety helmet', 240], ['Safety shoes', 1190, 'Pair'], ['Rubber gloves', 65, 'Pair'], ['Electrician gloves', 890, 'Pair'],
    ['Reflective jacket', 175], ['Dust masks', 220, 'Packet'], ['Safety goggles', 130], ['Ear plugs', 18, 'Pair'],
    ['Safety harness', 2350], ['Barrier tape', 195], ['Traffic cone', 365], ['First-aid refill', 740],
    ['Smoke detector', 1280], ['Sprinkler head', 310], ['Fire hose 15 m', 3900], ['Extinguisher 4 kg', 1575],
  ],
}
