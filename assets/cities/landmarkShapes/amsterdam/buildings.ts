/*
 * Builds landmarks out of simple solids, placed by x and z around a middle at 0, with heights
 * counted up from the ground. Most shapes use fixed sizes and ignore the landmark's measured size;
 * begijnhof and canalHouse read it. Mirrored parts come from looping over side or corner signs and
 * multiplying the offsets by them. Paint holds for the calls after it, so a shape that mixes stone
 * and glass finishes its masonry before it switches. Neighbouring solids often overlap a little,
 * which hides the joints, so moving one may open a gap beside it.
 */
import { Facade, Roof } from '@/procgen/records'
import { lawn } from '../garden'
import { corners, disc, portico, ribbedDome, sides, spread } from '../parts'
import { rectangle, type Shape, type Vector } from '../Sculptor'

/** A station like a palace: two towers with a clock and a wind dial, and great roofs of glass towards the water. */
export const centralStation: Shape = (s) => {
  s.paint(Facade.stone, Roof.metal)
  // The long front range covers z from 47 to 65. The parts below are placed against it, and the
  // glass halls start 2 m behind it.
  s.hipped(0, 56, 280, 18, 0, 16, 25, 6)
  s.hipped(0, 58, 52, 24, 0, 21, 33, 8)
  for (const side of sides) {
    const x = side * 19
    s.hipped(x, 68, 9, 9, 0, 29, 30, 0.6)
    s.hipped(x, 68, 7.6, 7.6, 30, 32, 41, 3)
    // The shaft is 9 wide, so its faces lie 4.5 from the middle. Piers of 1.8 centred at 4.6 reach
    // 5.5 and stand out 1 m at the corners.
    for (const [dx, dz] of corners) s.hipped(x + dx * 4.6, 68 + dz * 4.6, 1.8, 1.8, 0, 31, 36)
    disc(s, x, 25, 72, 5.6)
    s.hipped(side * 74, 57, 20, 22, 0, 19, 29, 7)
    s.hipped(side * 140, 57, 25, 24, 0, 20, 32, 8)
    // Starting at 34 keeps the small gables clear of the middle block, which ends at x = 26. At z
    // = 64 and 4 deep they reach 66, 1 m in front of the long range.
    for (const dx of spread(34, 126, 12)) s.gabled(side * dx, 64, 3.4, 4, 14, 19, 22, 'z')
  }
  s.gabled(0, 69, 16, 4, 0, 27, 34, 'z')
  s.paint(Facade.glass, Roof.glass)
  // The three halls cover z from 3 to 45, -40 to 0 and -73 to -43, which leaves a strip of 3 m
  // between neighbours. A change of depth has to move the middle too, or the halls meet.
  s.vault(0, 24, 296, 42, 0, 10, 27)
  s.vault(0, -20, 296, 40, 0, 10, 25)
  s.vault(0, -58, 296, 30, 0, 7, 20)
}

/** A small church on the lawn of a courtyard. */
export const begijnhof: Shape = (s, size) => {
  s.gabled(0, -2, 10, 20, 0, 6, 11, 'z')
  // The tower is the one part that follows the landmark's height; its walls stay at 9, so the
  // height must be above that for the roof to rise. It covers z from 6.5 to 11.5 and so stands 1.5
  // m inside the nave, which ends at 8.
  s.hipped(0, 9, 5, 5, 0, 9, size.height, 2.4)
  lawn(s, size)
}

/**
 * Four ranges form a closed ring, and the gabled hall across the middle divides the space inside
 * into two courts, open from x = 10 to 23 on both sides.
 */
export const royalPalace: Shape = (s) => {
  for (const side of sides) {
    s.hipped(0, side * 23, 78, 16, 0, 27, 34, 6)
    s.hipped(side * 31, 0, 16, 60, 0, 27, 34, 6)
    // The corner blocks stand out 1 m in x and 1.5 m in z from the ranges they cover, and their
    // roofs end 3 m higher, so the corners read as pavilions.
    s.hipped(side * 31, 23, 18, 19, 0, 29, 37, 6)
    s.hipped(side * 31, -23, 18, 19, 0, 29, 37, 6)
  }
  s.gabled(0, 0, 20, 58, 0, 29, 37, 'z')
  portico(s, 0, 31, 30, 5, 8, 37, 8)
  s.box(0, 30, 30, 4, 0, 9)
  // The drum begins at 30, below the ridge of the hall at 37, so that no gap shows where the roof
  // slopes away. Its last ring, 10.4 wide at 42.4, is the seat of the dome in the next call;
  // change both together.
  s.turned(0, 24, 8, [11, 30], [11, 41], [12, 41.4], [10.4, 42.4])
  ribbedDome(s, [0, 24], 10.4, 42.4, 5, 8)
  s.turned(0, 24, 6, [2.6, 47], [2.4, 49], [0.2, 52])
}

/** A museum with a passage for a street, and two towers over it. */
export const rijksmuseum: Shape = (s) => {
  s.paint(Facade.stone, Roof.metal)
  for (const side of sides) {
    s.hipped(0, side * 46, 130, 15, 0, 18, 29, 6)
    s.hipped(side * 57, 0, 15, 104, 0, 18, 29, 6)
    for (const end of sides) {
      // These blocks hide the crossings of the long and the short ranges, and their tips at 41
      // rise above the ridges at 29.
      s.hipped(side * 57, end * 46, 22, 22, 0, 24, 41, 7)
      for (const [dx, dz] of corners) s.hipped(side * 57 + dx * 10.5, end * 46 + dz * 10.5, 3, 3, 0, 25, 33)
    }
    s.hipped(side * 15, 50, 12, 13, 0, 34, 55, 5)
    for (const [dx, dz] of corners) s.hipped(side * 15 + dx * 6, 50 + dz * 6.5, 2, 2, 0, 36, 43)
    // The gables fill the front between a tower, which ends at x = 21, and a corner block, which
    // begins at 46. With centres from 28 to 44 and a width of 4 they reach from 26 to 46.
    for (const x of spread(28, 44, 3)) s.gabled(side * x, 53, 4, 4, 16, 22, 26, 'z')
  }
  // The towers leave 18 m between them, and the arch is 19 wide, so it runs half a metre into
  // both. The gable in the next call stands on its top at 24.
  s.arch(0, 53, 19, 8, 0, 24, 9, 11)
  s.gabled(0, 51, 19, 12, 24, 26, 37, 'z')
  // This wing joins the front and the back range and splits the inside into the two courts that
  // get glass roofs below.
  s.hipped(0, 0, 22, 92, 0, 20, 32, 8)
  s.hipped(0, -46, 34, 18, 0, 22, 36, 7)
  s.paint(Facade.glass, Roof.glass)
  // A court is open from x = 11 to 49.5 and the roof covers 12 to 48. Lengthwise it reaches 39,
  // half a metre into the ranges, whose inner faces lie at 38.5.
  for (const side of sides) s.gabled(side * 30, 0, 36, 78, 0, 14, 20, 'z')
}

/** The grain exchange: long halls of brick and a plain clock tower at the corner. */
export const beursVanBerlage: Shape = (s) => {
  s.paint(Facade.stone, Roof.metal)
  s.box(0, 0, 140, 50, 0, 16)
  // The walls of a hall end at 70% of its ridge: 18.9, 16.8 and 16.1 for the three rows. All of
  // these lie above the flat block of 16, so the roofs start clear of it; a ridge below about 22.9
  // would sink its eaves into the block.
  for (const [x, z, width, depth, top] of [
    [-22, 0, 66, 24, 27],
    [32, -6, 36, 20, 24],
    [56, 4, 22, 20, 23],
  ])
    s.gabled(x, z, width, depth, 0, 0.7 * top, top)
  s.box(-62, 19, 10, 10, 0, 38)
  s.hipped(-62, 19, 10, 10, 38, 39, 44, 3)
  // The first gable reaches from x = -51 to -45 and stays clear of the tower, which ends at -57.
  for (const x of spread(-48, 64, 8)) s.gabled(x, 24, 6, 3, 0, 19, 22, 'z')
}

/** A shaft whose top is turned by 45 degrees. */
export const adamTower: Shape = (s) => {
  s.paint(Facade.glass, Roof.concrete)
  s.box(0, 0, 22, 22, 0, 74)
  // The posts stand on the corners of the shaft and end at 76, 2 m above its top, beside the
  // recessed neck of the crown.
  for (const [x, z] of corners) s.beam([x * 11, 0, z * 11], [x * 11, 76, z * 11], 1.6, false)
  // Gives a sculptor turned by 45 degrees around the same middle. Calls on crown are turned, while
  // calls on s stay in line with the shaft, so both can be mixed below.
  const crown = s.at(0, 0, 45)
  // A narrow neck between shaft and crown. Turned, its corners lie 12.7 from the middle and stick
  // out past the shaft's faces at 11.
  crown.box(0, 0, 18, 18, 74, 79)
  crown.box(0, 0, 28, 28, 79, 93)
  crown.box(0, 0, 24, 24, 93, 96)
  s.box(0, 0, 10, 10, 96, 98)
  // A swing hangs over the edge.
  crown.beam([4, 96, 10], [4, 100, 17], 0.8)
  // Both arms start on the roof at z = 10, rise 4 m and end at 17, which is 3 m beyond the widest
  // part of the crown, whose edge lies at 14.
  crown.beam([-4, 96, 10], [-4, 100, 17], 0.8)
  s.box(12, -2, 18, 26, 0, 12)
}

/** A museum like the green bow of a ship that rises out of the harbour. Its deck is a stairway. */
export const nemo: Shape = (s) => {
  s.paint(Facade.metal, Roof.metal).solid()
  // Cross-sections from stern to bow as z, half the width of the deck, and height of the deck.
  // They must stay in order of z, because neighbours are joined in pairs.
  const stations = [
    [-60, 8, 4],
    [-40, 15, 8],
    [-15, 19, 14],
    [10, 21, 20],
    [32, 20, 26],
    [48, 15, 30],
    [58, 6, 32],
  ]
  for (let i = 1; i < stations.length; i++) {
    const [[az, aw, ay], [bz, bw, by]] = [stations[i - 1], stations[i]]
    // The foot of the hull is narrower than the deck: 92% of it up to z = 40 and 55% beyond, where
    // the bow sharpens.
    const flare = (width: number, z: number) => width * (z > 40 ? 0.55 : 0.92)
    const [af, bf] = [flare(aw, az), flare(bw, bz)]
    // Past z = 40 the foot lies 8 m behind the deck, so the bow leans forward. For the last
    // station the deck ends at 58 and the foot at 50.
    const low = (z: number) => (z > 40 ? z - 8 : z)
    // Corners run counterclockwise as seen from outside. That is why the two side faces below list
    // their points in opposite orders: a plain mirror image would turn one of them inward.
    s.face([-aw, ay, az], [-bw, by, bz], [bw, by, bz], [aw, ay, az])
    s.face([af, 0, low(az)], [aw, ay, az], [bw, by, bz], [bf, 0, low(bz)])
    s.face([-bf, 0, low(bz)], [-bw, by, bz], [-aw, ay, az], [-af, 0, low(az)])
  }
  // Closes the bow with the values of the last station: half width 6 and height 32 at the deck,
  // and 0.55 * 6 = 3.3 at the foot. The stern face does the same for the first, where 0.92 * 8
  // gives about 7.4. Change them along with the stations.
  s.face([-3.3, 0, 50], [3.3, 0, 50], [6, 32, 58], [-6, 32, 58])
  s.face([7.4, 0, -60], [-7.4, 0, -60], [-8, 4, -60], [8, 4, -60])
  // The steps follow the slope of the deck and stand a little above it. For z = -34 the top is 9.4
  // + 6 * 0.235 = 10.81, while the deck there lies at about 9.4.
  for (const z of spread(-34, 30, 9)) s.box(0, z, 14, 2.4, 0, 9.4 + (z + 40) * 0.235)
}

/** A museum of white planes that lean over the water. */
export const eyeFilmmuseum: Shape = (s) => {
  s.paint(Facade.plaster, Roof.concrete).solid()
  // Outlines go from the ground up and all have four corners in the same order, so a corner keeps
  // its place in the list from level to level. The first one moves from x = -28 at the ground to
  // -44 at 13 m, which makes the overhang, and back to -14 at 20 m.
  s.loft([
    {
      y: 0,
      outline: [
        [-28, -16],
        [24, -20],
        [30, 14],
        [-20, 20],
      ],
    },
    {
      y: 7,
      outline: [
        [-32, -20],
        [28, -24],
        [36, 18],
        [-26, 24],
      ],
    },
    {
      y: 13,
      outline: [
        [-44, -10],
        [34, -26],
        [44, 16],
        [-20, 28],
      ],
    },
    {
      y: 20,
      outline: [
        [-14, -14],
        [18, -18],
        [26, 4],
        [-4, 14],
      ],
    },
    {
      y: 25,
      outline: [
        [4, -12],
        [16, -14],
        [18, -6],
        [8, -2],
      ],
    },
  ])
}

/** A bridge whose middle is lifted for boats by beams above the road. */
export const drawbridge: Shape = (s) => {
  s.solid()
  for (const z of sides) {
    s.box(0, z * 3.4, 76, 0.5, -0.6, 1.2)
    for (const side of sides) {
      s.beam([side * 9, 0, z * 3.4], [side * 9, 9, z * 3.4], 0.8)
      // The lifting beams tip slightly, from 9.6 near the middle to 9.2 at the outer end, and
      // leave 3 m open between the two halves. The thin rods of the next call hang near their
      // inner ends, down to the road.
      s.beam([side * 1.5, 9.6, z * 2.6], [side * 19, 9.2, z * 2.6], 0.8)
      s.beam([side * 2, 0.6, z * 2.6], [side * 2, 9.4, z * 2.6], 0.3, false)
    }
  }
  for (const side of sides) {
    s.beam([side * 9, 9, -3.8], [side * 9, 9, 3.8], 0.9)
    // The weight sits near the outer ends of the beams. Its depth of 5.4 just spans the pair,
    // which runs at z = 2.6 on both sides.
    s.box(side * 18, 0, 2.4, 5.4, 8.4, 10)
  }
  // No pier stands between x = -20 and 20, which keeps the passage under the lifted part open.
  for (const x of [-30, -20, 20, 30]) s.box(x, 0, 2.4, 7, -3, 0.1)
}

/** A narrow, deep house under a stepped gable, with a beam to hoist furniture. */
export const canalHouse: Shape = (s, { width, depth, height }) => {
  s.paint(Facade.stone, Roof.metal)
  const eaves = 0.68 * height
  s.gabled(0, 0, width, depth, 0, eaves, 0.95 * height, 'z')
  // Steps of the gable as share of the width and share of the height. They all start at the ground
  // and stand in one another, the narrower the higher: a house of 20 m gets steps at 14.4, 16,
  // 17.6 and 20, the last above the ridge at 19.
  for (const [share, top] of [
    [1.02, 0.72],
    [0.76, 0.8],
    [0.5, 0.88],
    [0.24, 1],
  ])
    s.box(0, depth / 2, share * width, 0.8, 0, top * height)
  // The beam leaves the front inside the third step, which reaches 0.88 of the height. The gable
  // covers its first 0.4 m, so 1.2 m of it shows.
  s.beam([0, 0.84 * height, depth / 2], [0, 0.84 * height, depth / 2 + 1.6], 0.3)
}

/**
 * A plain hall with a smaller roofed storey on top, and two round towers that straddle its front
 * at z = 20. At x = 8 and 6 wide, they end flush with the sides of the hall at 11.
 */
export const tuschinski: Shape = (s) => {
  s.box(0, -2, 22, 44, 0, 18)
  s.hipped(0, -8, 18, 28, 18, 19, 23, 5)
  for (const side of sides)
    s.turned(side * 8, 20, 10, [6, 0], [6, 22], [6.8, 22.4], [5.8, 24], [4, 26.6], [1.4, 28], [0.3, 31])
}

/**
 * Four ranges around a square court, which gets a glass vault. The ranges leave an opening of 29
 * by 27, and the roof parts below depend on those two numbers.
 */
export const seaMuseum: Shape = (s) => {
  for (const side of sides) {
    s.hipped(0, side * 20.5, 58, 14, 0, 18, 24, 5)
    s.hipped(side * 21.5, 0, 14, 54, 0, 18, 24, 5)
    s.gabled(0, side * 27, 15, 3, 0, 19, 24, 'z')
  }
  s.paint(Facade.glass, Roof.glass)
  // One metre larger than the court both ways, so its edges run half a metre into the walls. It
  // springs at 17, just under the eaves at 18.
  s.vault(0, 0, 30, 28, 0, 17, 20)
  // A flat pane that fills the court exactly, at the height where the vault springs. Reversing the
  // corners flips the side to which the face looks; toReversed makes a copy and leaves the
  // rectangle as it was.
  s.face(
    ...rectangle(0, 0, 29, 27)
      .toReversed()
      .map(([x, z]): Vector => [x, 17, z]),
  )
}
